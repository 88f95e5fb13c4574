using System.Numerics;
using Engine;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

/// <summary>
/// Draws cards once without showing them, before a run becomes visible. Letters and pictures take time when they are
/// drawn for the first time, and the first choice opens in the middle of a fight.
/// </summary>
static class KarmaRehearsal
{
    const int Pages = 2;

    public static void Draw(KarmaSelectUI screen, KarmaCardCatalog catalog)
    {
        Box root = screen.Object.Need<Box>();
        KarmaCardEffect[] gains = Kinds(catalog.GetAllPositives()),
            prices = Kinds(catalog.GetAllNegatives());
        List<Shown> all = [];
        screen.Object.GetAllInChildren(all, alsoInactive: true);
        var unseen = new SpriteList();
        for (int page = 0; page < Pages; page++)
        {
            screen.Prepare(
                onComplete: null,
                PageOf(gains.Zip(prices).Skip(page * KarmaChoices.CardsOnAPage).Take(KarmaChoices.CardsOnAPage)),
                rerollProvider: null,
                onChoiceConfirmed: null
            );
            root.LayoutNow();
            foreach (Shown one in all)
                if (one is Text or Image)
                    one.Draw(unseen, one.Object.Need<Box>().Area, Matrix3x2.Identity, 1);
        }
    }

    static IEnumerable<KarmaChoiceData> PageOf(IEnumerable<(KarmaCardEffect Gain, KarmaCardEffect Price)> cards) =>
        KarmaManager.BuildKarmaChoicesWithSkip(
            cards.Select(
                (card, place) =>
                    new KarmaChoiceData
                    {
                        grade = place + 1,
                        positiveEffectId = card.Gain.EffectId,
                        negativeEffectId = card.Price.EffectId,
                        negativeDurationFloors = place + 3,
                    }
            )
        );

    /// <summary>One card of each kind, since all its grades have the same text.</summary>
    static KarmaCardEffect[] Kinds(IEnumerable<KarmaCardEffect> effects) =>
        [.. effects.DistinctBy(effect => effect.description)];
}
