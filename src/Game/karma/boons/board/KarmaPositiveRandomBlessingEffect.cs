using System.Globalization;
using Engine;

/// <summary>
/// Gives a blessing. Usually that was drawn together with the offer, and <see cref="CardBlessings"/> hands it out. A
/// card that doesn't come from an offer draws it when it is taken.
/// </summary>
public sealed class KarmaPositiveRandomBlessingEffect : KarmaPositiveGiftEffect
{
    public required int count;

    public override object[] GetDescriptionArguments() => [count];

    /// <summary>
    /// Draws the blessing of a card, and its tags. The same card of the same offer gives the same ones on every device.
    /// False when no blessing is left.
    /// </summary>
    public static bool TryResolveDeterministicReward(
        string offerKey,
        int cardIndex,
        string effectId,
        out int blessItemId,
        out List<string> tags
    )
    {
        string key = string.Create(
            CultureInfo.InvariantCulture,
            $"KarmaRandomBless|offer:{offerKey}|card:{cardIndex}|effect:{effectId}"
        );
        var draws = new SeededChance(CardChance.SeedOf(key));
        if (BlessingDraw.Draw(draws) is not { } drawn)
        {
            (blessItemId, tags) = (0, []);
            return false;
        }
        (blessItemId, tags) = (drawn.itemID, DrawTags(drawn, draws));
        return true;
    }

    protected override void Give(Player hero)
    {
        KarmaManager karma = KarmaManager.Instance;
        if (karma.Blessings.IsAnyOwed)
        {
            karma.Blessings.Resume();
            return;
        }
        // All draws share one generator. With one for each, they would all give the same blessing.
        IChance draws = Draws;
        for (int i = 0; i < count && BlessingDraw.Draw(draws) is { } drawn; i++)
            hero.currentPlayerBlesses.AddBless(drawn.itemID);
    }

    /// <summary>An Oblivion blessing has all its tags, any other has one of them, and a joker none.</summary>
    static List<string> DrawTags(Bless blessing, IChance draws)
    {
        if (blessing.IsJoker)
            return [];
        List<string> tags =
        [
            .. blessing
                .buffEffect.possibleConditions.Select(condition => condition.possibleTag)
                .Distinct()
                .Select(tag => tag.ToString()),
        ];
        if (blessing.oblivionChancePercentage > 0 && draws.NextDouble() < blessing.oblivionChancePercentage / 100.0)
            return [nameof(BlessTag.Oblivion), .. tags];
        return tags.Count > 0 ? [draws.Pick(tags)] : [];
    }
}
