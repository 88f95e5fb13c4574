/*
 * Draws hero fragments for crystal stones, and gives a fixed set of them once as part of a
 * tutorial. Both functions take the price before they give anything, hand the fragments out
 * through Rewards and let TellNow add the current balance. The price and the limit on draws are
 * those of equipment, from the same SummonOdds.
 */
namespace Server;

/// <summary>Fragments of heroes that are drawn for crystal stones. A tutorial gives some of them once.</summary>
sealed class HeroSummons
{
    const string TooDear = "ERR_NOT_ENOUGH_GEM",
        WrongCount = "ERR_INVALID_COUNT",
        Reason = "hero_summon";

    /// <summary>
    /// Set once the tutorial's price is paid; from then on GiveLesson neither charges nor gives.
    /// </summary>
    public bool isLessonPaid;

    [Function("gameGachaRollCharacter", Again = nameof(TellNow))]
    static GachaCharacterRollResponse Draw(Account account, GachaCharacterRollRequest asked)
    {
        SummonOdds odds = EquipmentSummons.OddsOf(account);
        if (asked.count < 1 || asked.count > odds.mostDraws)
            return TellNow(account, new() { error = WrongCount });
        if (!Purse.TryChange(account, Purse.CrystalStone, -odds.price * asked.count, Reason))
            return TellNow(account, new() { error = TooDear });
        var drawn = new GachaCharacterRollResponse { ok = true };
        (int, double)[] counts = [.. odds.fragments.Select(static often => (often.Key, often.Value))];
        for (int i = 0; i < asked.count; i++)
        {
            // Two independent choices: each hero in Summoned is equally likely, and the number of
            // fragments follows the weights in odds.fragments.
            Gift fragments = new()
            {
                item = HeroFragments.ItemOf(Dice.Any(HeroFragments.Summoned)),
                count = Dice.Pick(counts),
            };
            Rewards.Give(account, fragments);
            drawn.results.Add(Line(fragments));
        }
        return TellNow(account, drawn);
    }

    /// <summary>
    /// Gives the fragments of the tutorial once, for the price of one draw, whatever the key of the request.
    /// </summary>
    [Function("gachaGrantHeroPickUpTutorialReward", KnowsRepeats = true)]
    static GachaCharacterRollResponse GiveLesson(Account account, GachaTutorialCharacterRewardRequest asked)
    {
        HeroSummons own = account.Get<HeroSummons>();
        SummonOdds odds = EquipmentSummons.OddsOf(account);
        // Read before the flag changes, so that idempotent is false in the answer that gives the
        // fragments and true in later ones.
        bool isRepeated = own.isLessonPaid;
        if (!isRepeated)
        {
            // If the stones don't suffice, the flag stays unset and the player can try again
            // later.
            if (!Purse.TryChange(account, Purse.CrystalStone, -odds.price, Reason))
                return TellNow(account, new() { error = TooDear });
            own.isLessonPaid = true;
            Rewards.Give(account, odds.lesson);
        }
        return TellNow(
            account,
            new()
            {
                ok = true,
                results = [Line(odds.lesson)],
                idempotent = isRepeated,
            }
        );
    }

    static GachaCharacterResultEntryFb Line(Gift fragments) =>
        new() { fragmentKey = HeroFragments.NameOf(fragments.item), amount = fragments.count };

    static GachaCharacterRollResponse TellNow(Account account, GachaCharacterRollResponse first)
    {
        first.remainingGem = Purse.Of(account)[Purse.CrystalStone];
        return first;
    }
}
