/*
 * Turns a sample rate into a yes or no for a category's events. Game and GameSession go through
 * samplers that hash the rate and the match id into a random seed; the other seven categories are
 * drawn once, while AnalyticsSampling is built, from one table of draws. Query picks between the
 * two by category, so its gameId has no bearing on those seven.
 */
#include "services/analytics/AnalyticsSampling.h"

#include <algorithm>
#include <bit>

#include "common/core/Random.h"
#include "common/util/Guid.h"

namespace Veskaran::Analytics {

namespace {

int SamplingSeed(float probability, std::string_view gameId) {
    uint32_t seed = 5381;
    // The rate's four bytes go in lowest first: 0.001 has the bits 0x3A83126F, so the first step
    // gives 5381 * 33 + 111 = 177684. The sum is unsigned, so later steps may wrap.
    for (const int shift : {0, 8, 16, 24})
        seed = seed * 33 + uint8_t(std::bit_cast<uint32_t>(probability) >> shift);
    // Ids for which GuidToBytes yields nothing fall back to the same default bytes, so they share
    // a draw at a given rate.
    for (const uint8_t byte : Common::GuidToBytes(gameId).value_or(Common::GuidBytes()))
        seed = seed * 33 + byte;
    return int(seed);
}

}  // namespace

SAVED_MEMBERS(AnalyticsSampleRates, Game, GameSession, AppSession, Error, StorePurchase, Metagame, Inventory,
              Newsfeed, Account)
SAVED_MEMBERS(AnalyticsSettings, SampleRates)

void AnalyticsSampleRates::ApplyMultiplier(float multiplier) {
    for (float* rate : {&Game, &GameSession, &AppSession, &Error, &StorePurchase, &Metagame, &Inventory,
                        &Newsfeed, &Account})
        *rate *= multiplier;
}

AnalyticsSampling::QueryResult::QueryResult(float probability, bool isInSample)
    : Probability(std::clamp(probability, 0.f, 1.f)), IsInSample(isInSample) {}

AnalyticsSampling::SamplerClusteredApp::SamplerClusteredApp(float rate, std::map<float, float>& draws)
    : Result(rate, false) {
    if (!draws.contains(rate)) draws[rate] = Random::Range(0.f, 1.f);
    // A draw of 0 would pass the comparison at a rate of 0, so the rate must also be positive.
    Result.IsInSample = rate > 0 && draws[rate] <= rate;
}

const AnalyticsSampling::QueryResult& AnalyticsSampling::SamplerClusteredGame::Query(
    const std::string& gameId) {
    // The result returned is a reference into _result, so a query with another id changes what an
    // earlier caller sees.
    if (_result && gameId == _currentGameId) return *_result;
    _currentGameId = gameId;
    if (_probability <= 0 || _probability >= 1) return _result.emplace(_probability, _probability > 0);
    const float draw = Random(SamplingSeed(_probability, gameId)).Next(0.f, 1.f);
    return _result.emplace(_probability, draw <= _probability);
}

AnalyticsSampling::AnalyticsSampling(const AnalyticsSampleRates& rates)
    : _game(rates.Game), _gameSession(rates.GameSession) {
    using enum SamplingCategories;
    // Lives for this constructor only. With the default rates Error, Newsfeed and Account are all
    // 0.01, so they are in the sample together or not at all.
    std::map<float, float> draws;
    for (const auto& [category, rate] : {std::pair(AppSession, rates.AppSession),
                                         {Error, rates.Error},
                                         {StorePurchase, rates.StorePurchase},
                                         {Metagame, rates.Metagame},
                                         {Inventory, rates.Inventory},
                                         {Newsfeed, rates.Newsfeed},
                                         {Account, rates.Account}})
        _ofTheRun.try_emplace(category, rate, draws);
}

AnalyticsSampling::QueryResult AnalyticsSampling::Query(SamplingCategories category,
                                                        const std::string& gameId) {
    if (category == SamplingCategories::Game) return _game.Query(gameId);
    if (category == SamplingCategories::GameSession) return _gameSession.Query(gameId);
    return _ofTheRun.at(category).Result;
}

}  // namespace Veskaran::Analytics
