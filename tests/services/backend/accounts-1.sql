PRAGMA foreign_keys=OFF;
BEGIN TRANSACTION;
CREATE TABLE accounts (id INTEGER PRIMARY KEY, created INTEGER NOT NULL,
    name TEXT, username TEXT, email TEXT UNIQUE, password TEXT);
INSERT INTO accounts VALUES(7283095170964313563,1798386019,NULL,'','ann@example.org','$argon2id$v=19$m=65536,t=2,p=1$JDIFg9g8Hma3kXTTw1PPRA$6aLlKgR6zTU6VkqprQydKaFwP5qlKhkXu4JXDbjFWBY');
CREATE TABLE devices (secret TEXT PRIMARY KEY, account INTEGER NOT NULL) WITHOUT ROWID;
INSERT INTO devices VALUES('610f3318948fd33072edacf47db3aabb22db6afe12a0f327173eff6efd423773',7283095170964313563);
CREATE TABLE tickets (secret TEXT PRIMARY KEY, kind INTEGER, account INTEGER,
    expiry INTEGER) WITHOUT ROWID;
INSERT INTO tickets VALUES('7258523b3026b8171e4ebc1a265bc861653da4a0192c173cc31faf4b4d151821',0,7283095170964313563,1798990819);
CREATE TABLE user_data (account INTEGER, key TEXT, value TEXT, permission TEXT,
    updated INTEGER, PRIMARY KEY (account, key)) WITHOUT ROWID;
CREATE TABLE statistics (account INTEGER, name TEXT, value INTEGER,
    PRIMARY KEY (account, name)) WITHOUT ROWID;
INSERT INTO statistics VALUES(7283095170964313563,'GamesCompleted',7);
CREATE TABLE queue_times (account INTEGER PRIMARY KEY, version INTEGER, seconds INTEGER,
    time INTEGER);
CREATE TABLE balances (account INTEGER, currency TEXT, amount INTEGER CHECK (amount >= 0),
    PRIMARY KEY (account, currency)) WITHOUT ROWID;
CREATE TABLE items (id INTEGER PRIMARY KEY, account INTEGER, item TEXT,
    uses INTEGER CHECK (uses > 0));
CREATE TABLE drops (account INTEGER, item TEXT, refill INTEGER, remaining INTEGER,
    PRIMARY KEY (account, item)) WITHOUT ROWID;
CREATE TABLE unlocks (account INTEGER, item TEXT, PRIMARY KEY (account, item)) WITHOUT ROWID;
CREATE TABLE offers (account INTEGER, entry TEXT, expiry INTEGER,
    PRIMARY KEY (account, entry)) WITHOUT ROWID;
CREATE INDEX devices_of ON devices (account);
CREATE INDEX tickets_of ON tickets (account, kind, expiry);
CREATE INDEX queue_times_since ON queue_times (time);
CREATE INDEX items_of ON items (account, item);
INSERT INTO items VALUES(7,7283095170964313563,'ChestWayside',3);
COMMIT;
