namespace Server;

/// <summary>
/// Lets developers try out any offer and the pass for Astra, on servers where nobody pays. Earlier purchases and their
/// limits stay as they are.
/// </summary>
static class OfferTrials
{
    const long OpenMs = 2 * CampOffers.HourMs;

    [Function("devPrepareCommerceQa")]
    static DevPrepareCommerceQaResponse Prepare(Account account, DevPrepareCommerceQaRequest asked)
    {
        if (!account.IsDeveloper || account.Store != StoreMode.Trial)
            throw new RefusedException("PERMISSION_DENIED", "Only for developers, and where nobody pays.");
        var answer = new DevPrepareCommerceQaResponse { ok = true, productId = asked.productId };
        if (account.Content.Find<PassRules>(asked.productId) is { mode: PassMode.AstraLevel } pass)
        {
            AstraUpgrades upgrades = account.Get<AstraUpgrades>();
            int half = (pass.start + pass.levels * pass.needed + 1) / 2;
            upgrades.attack = Math.Max(upgrades.attack, half);
            upgrades.health = Math.Max(upgrades.health, half);
            Journey.Of(account).version++;
            answer.kind = "pass";
            answer.message = $"{upgrades.attack} + {upgrades.health}";
            answer.astraAttackLevel = upgrades.attack;
            answer.astraHpLevel = upgrades.health;
            return answer;
        }
        if (account.Content.Find<StorePackage>(asked.productId) is not { offer: not null })
            throw new RefusedException("NOT_FOUND", "Nobody offers that.");
        // The first offer still has to be opened by the player. The others count as seen, so that they don't open by
        // themselves.
        OfferTime time =
            asked.productId == CampOffer.First
                ? new() { since = account.NowMs }
                : new()
                {
                    since = account.NowMs,
                    firstSeen = account.NowMs,
                    end = account.NowMs + OpenMs,
                };
        account.Get<CampOffers>().offers[asked.productId] = time;
        answer.expiresAt = time.end;
        answer.message = asked.productId;
        return answer;
    }
}
