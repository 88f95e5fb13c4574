/*
 * Adds karma points and applies single karma effects without a card draw. Load fetches the
 * positive and negative effects and describes each one once; Write filters both lists by one
 * shared search text. A pressed card goes to Grant, which applies it, saves if it was accepted and
 * reports the result.
 */
using Engine;

/// <summary>Gives karma, and the gain or the price of any karma card.</summary>
public sealed class KarmaCardsPage : CheatPage
{
    static readonly IReadOnlyList<int> _steps = [10, 100];

    List<Known> _gains = [],
        _prices = [];
    string _search = "";

    public override CheatCategory Category => CheatCategory.KarmaCards;

    public override void Load()
    {
        KarmaManager karma = KarmaManager.Instance;
        _gains = [.. karma.GetPositiveEffectsForCheat().Select(Describe)];
        _prices = [.. karma.GetNegativeEffectsForCheat().Select(Describe)];
    }

    public override void Write(CheatPanel panel)
    {
        panel.NeedsRun();
        panel.Title("cheat.karma.points");
        // Grants draws its buttons and returns the amount pressed. Zero means no press, so the
        // pattern both tests for a press and names the amount.
        if (panel.Grants("cheat.karma.progress", _steps) is > 0 and var progress)
            KarmaManager.Instance.AddKarmaProgress(progress, save: true, emitEvent: true);
        if (panel.Grants("cheat.karma.shop", _steps) is > 0 and var points)
            KarmaManager.Instance.AddKarmaShopPointsDirect(points, save: true, emitEvent: true);
        _search = panel.Search(_search);
        panel.Title("cheat.karma.gains");
        panel.Note("cheat.karma.gains.about");
        if (!Write(panel, _gains))
            panel.Note("cheat.karma.gains.none");
        panel.Title("cheat.karma.prices");
        panel.Note("cheat.karma.prices.about");
        if (!Write(panel, _prices))
            panel.Note("cheat.karma.prices.none");
    }

    /// <summary>Returns false if none of them matches the search.</summary>
    bool Write(CheatPanel panel, List<Known> cards)
    {
        bool hasAny = false;
        foreach (Known one in cards)
        {
            if (!CheatManager.CheatSearchMatches(_search, one.Card.Name, one.Card.EffectId, one.Label))
                continue;
            hasAny = true;
            if (panel.Card(one.Sign, "cheat.karma.card", one.Card.Grade, one.About))
                Grant(one);
        }
        return hasAny;
    }

    static void Grant(Known one)
    {
        // The manager takes a gain and a price separately. The casts put the card in the place
        // that fits its type and leave null in the other.
        bool isTaken = KarmaManager.Instance.ApplyCardChoiceForCheat(
            one.Card as KarmaPositiveEffect,
            one.Card as KarmaNegativeEffect
        );
        // Saved only after the card was accepted, so the checkpoint contains it; a refusal changes
        // only the status message.
        if (isTaken)
            SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: true);
        CheatManager.SetMetaCheatStatus(
            Game.Of<Texts>().Format(isTaken ? "cheat.karma.taken" : "cheat.karma.refused", one.About)
        );
    }

    static Known Describe(KarmaCardEffect card)
    {
        // Both forms are needed: SignOf looks for the sprite tag in the raw text, while people
        // read the stripped text on one line.
        string words = card.GetDescription(),
            about = BlessingInfoVisController.StripRichText(words).Trim().Replace('\n', ' ');
        // A description made of nothing but tags is empty once stripped; the name then stands in
        // for it.
        if (about.Length == 0)
            about = card.Name;
        // The label is formatted like the text on the card, so a search also finds what the tester
        // sees there.
        return new(card, about, Game.Of<Texts>().Format("cheat.karma.card", card.Grade, about), SignOf(words));
    }

    /// <summary>A card's sign is the first picture in its description.</summary>
    static Picture? SignOf(string words)
    {
        // Splitting at the tag's opening gives one part if there is no sprite, hence null.
        // Otherwise the second part starts with the name of the first sprite, and cutting it
        // before the closing bracket leaves just that name, such as "heart".
        if (words.Split("<sprite=") is not [_, var marked, ..])
            return null;
        Game.Of<PictureBook>().Find(marked[..marked.IndexOf('>')], out Picture? sign);
        return sign;
    }

    sealed record Known(KarmaCardEffect Card, string About, string Label, Picture? Sign);
}
