// Fifty clients buy through HTTP on this machine, for accounts drawn from a hundred thousand.
#include <atomic>
#include <cstdio>

#include "assets/GameDatabaseManager.h"
#include "common/core/ServiceTemplates.h"
#include "server/BackendServer.h"
#include "services/backend/BackendCatalog.h"
#include "services/playfab/BackendLinks.h"
#include "vantle/scene/World.h"

using namespace Veskaran;
using namespace Veskaran::VantleCommon;

namespace {

constexpr int AccountCount = 100'000, ClientCount = 50, PurchasesOfEach = 100;

std::vector<std::string> MakeRichAccounts(const std::filesystem::path& folder) {
    Backend backend({folder});
    std::vector<std::string> tickets;
    for (int i = 0; i < AccountCount; ++i) {
        const PlayFab::LoginWithCustomIDRequest login{{}, NewSecret(), true};
        const BackendAnswer answer = backend.Handle(login.Operation, "", Common::ToJson(login));
        tickets.push_back(ParseJson<PlayFab::LoginResult>(answer.Json).value().SessionTicket);
    }
    Database(folder / "backend.db", "INSERT INTO balances SELECT id, 'SC', 1000000 FROM accounts");
    return tickets;
}

int CountPurchases(const std::string& url, const std::vector<std::string>& tickets,
                   const PlayFab::PurchaseItemRequest& purchase) {
    const std::unique_ptr<BackendLink> link = MakeServerLink(url);
    int count = 0;
    for (int i = 0; i < PurchasesOfEach; ++i) {
        link->Send(purchase.Operation, tickets[SecureRandom() % tickets.size()], Common::ToJson(purchase));
        std::optional<BackendAnswer> answer;
        while (!(answer = link->Receive())) std::this_thread::sleep_for(std::chrono::milliseconds(2));
        count += answer->IsSuccess;
    }
    return count;
}

}  // namespace

int main() {
    Common::RegisterServiceTemplates();
    QuorvelEngine::RegisterAssetServices();
    QuorvelEngine::GameDatabaseManager::GenerateSingletonInstance();
    const auto& chest = BackendCatalog::Get<QuorvelEngine::InventoryAsset>("ChestWayside");
    const PlayFab::PurchaseItemRequest purchase{"", "", chest.AssetIdString(), "SC",
                                                int(BackendCatalog::StorePrices(chest, nullptr).at("SC"))};
    const auto folder = std::filesystem::temp_directory_path() / ("backend-" + NewSecret().substr(0, 8));
    const std::vector<std::string> tickets = MakeRichAccounts(folder);

    std::atomic<int> count = 0;
    {
        const BackendServer server({.Port = 0}, {folder});
        const auto start = std::chrono::steady_clock::now();
        std::vector<std::jthread> clients;
        for (int i = 0; i < ClientCount; ++i)
            clients.emplace_back([&] { count += CountPurchases(server.Url(), tickets, purchase); });
        clients.clear();
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        std::printf("%d purchases in %.2f s: %.0f a second\n", count.load(), time.count(),
                    count / time.count());
    }
    std::filesystem::remove_all(folder);
    Vantle::World::Clear();
    return count != ClientCount * PurchasesOfEach;
}
