using Engine;

/// <summary>Gives karma, and any half of a karma card.</summary>
public sealed class KarmaCardsPage : CheatPage
{
    static readonly IReadOnlyList<int> _steps = [10, 100];

    List<(KarmaPositiveEffect Card, string About, Picture? Sign)> _gains = [];
    List<(KarmaNegativeEffect Card, string About)> _prices = [];
    string _search = "";

    public override CheatCategory Category => CheatCategory.KarmaCards;

    public override void Load()
    {
        KarmaManager? karma = KarmaManager.Instance;
        _gains = [.. (karma?.GetPositiveEffectsForCheat() ?? []).Select(card => (card, AboutOf(card), SignOf(card)))];
        _prices = [.. (karma?.GetNegativeEffectsForCheat() ?? []).Select(card => (card, AboutOf(card)))];
    }

    public override void Write(CheatPanel panel)
    {
        panel.NeedsRun();
        panel.Title("cheat.karma.points");
        if (panel.Grants("cheat.karma.progress", _steps) is > 0 and var progress) KarmaManager.Instance?.AddKarmaProgress(progress, save: true, emitEvent: true);
        if (panel.Grants("cheat.karma.shop", _steps) is > 0 and var points) KarmaManager.Instance?.AddKarmaShopPointsDirect(points, save: true, emitEvent: true);
        _search = panel.Search(_search);

        panel.Title("cheat.karma.gains");
        panel.Note("cheat.karma.gains.about");
        bool hasAny = false;
        foreach ((KarmaPositiveEffect card, string about, Picture? sign) in _gains)
            if (CheatManager.CheatSearchMatches(_search, card.Name, card.EffectId, about))
            {
                hasAny = true;
                if (panel.Card(sign, "cheat.karma.card", card.Grade, about)) Grant(card, null, about);
            }
        if (!hasAny) panel.Note("cheat.karma.gains.none");

        panel.Title("cheat.karma.prices");
        panel.Note("cheat.karma.prices.about");
        hasAny = false;
        foreach ((KarmaNegativeEffect card, string about) in _prices)
            if (CheatManager.CheatSearchMatches(_search, card.Name, about))
            {
                hasAny = true;
                if (panel.Card(card.sign, "cheat.karma.card", card.Grade, about)) Grant(null, card, about);
            }
        if (!hasAny) panel.Note("cheat.karma.prices.none");
    }

    static void Grant(KarmaPositiveEffect? gain, KarmaNegativeEffect? price, string about)
    {
        bool isTaken = KarmaManager.Instance?.ApplyCardChoiceForCheat(gain, price) == true;
        if (isTaken) SaveLoadDataManager.Instance?.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: true);
        CheatManager.SetMetaCheatStatus(Game.Of<Texts>().Format(isTaken ? "cheat.karma.taken" : "cheat.karma.refused", about));
    }

    /// <summary>Gains show theirs inside their words.</summary>
    static Picture? SignOf(KarmaCardEffect card)
    {
        const string Mark = "<sprite=";
        string words = card.GetDescription();
        return words.IndexOf(Mark, StringComparison.Ordinal) is >= 0 and var at && words.IndexOf('>', at) is > 0 and var end
            && Game.Of<PictureBook>().Find(words[(at + Mark.Length)..end], out Picture? sign) ? sign : null;
    }

    static string AboutOf(KarmaCardEffect card) => BlessingInfoVisController.StripRichText(card.GetDescription()).Trim().Replace('\n', ' ') is { Length: > 0 } about ? about : card.Name;
}
