"""Takes mails over TLS from the user "fox" and describes each in FOLDER/mails.txt, as a mail program reads it.

Writes its port into FOLDER/port, and ends when its input is closed."""
import asyncio, email, email.policy, io, logging, os, ssl, subprocess, sys, zipfile
from aiosmtpd.smtp import SMTP, AuthResult

logging.disable()
os.chdir(sys.argv[1])
subprocess.run("openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes -keyout key.pem -out cert.pem"
               " -subj /CN=test -addext subjectAltName=IP:127.0.0.1".split(), check=True, capture_output=True)
tls = ssl.create_default_context(ssl.Purpose.CLIENT_AUTH)
tls.load_cert_chain("cert.pem", "key.pem")


class Describer:
    async def handle_DATA(self, server, session, envelope):
        mail = email.message_from_bytes(envelope.content, policy=email.policy.default)
        with open("mails.txt", "a", encoding="utf-8") as out:
            print("Delivered to", *envelope.rcpt_tos, file=out)
            for name, value in mail.items():
                print(f"{name}: {value}", file=out)
            print(mail.get_body().get_content(), file=out)
            for part in mail.iter_attachments():
                archive = zipfile.ZipFile(io.BytesIO(part.get_payload(decode=True)))
                print("Attached", part.get_content_type(), part.get_filename().partition(".")[2], file=out)
                print(archive.read(archive.namelist()[0]).decode(), file=out)
        return "250 OK"


def check(server, session, envelope, mechanism, login):
    return AuthResult(success=(login.login, login.password) == (b"fox", b"henhouse"), handled=False)


async def main():
    loop = asyncio.get_running_loop()
    server = await loop.create_server(
        lambda: SMTP(Describer(), hostname="test", tls_context=tls, require_starttls=True, authenticator=check,
                     auth_required=True), "127.0.0.1", 0)
    with open("port.new", "w") as out:
        out.write(str(server.sockets[0].getsockname()[1]))
    os.rename("port.new", "port")
    await loop.run_in_executor(None, sys.stdin.read)


asyncio.run(main())
