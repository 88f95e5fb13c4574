using System.Text.RegularExpressions;
using Engine;

/// <summary>
/// Shows beside the board what the taken cards still cost, by the sign of each price, and for how many floors more. A
/// press tells the rest.
/// </summary>
public sealed partial class LastingPrices : Component
{
    readonly List<Text> _rows = [];

    /// <summary>What the rows were written for.</summary>
    (int Cards, int Floor) _known;

    static (int Cards, int Floor) Now => (Taken.Count, StageManager.Instance.GetDisplayedCurrentFloor());
    static List<KarmaCardSaveData> Taken => SaveLoadDataManager.Instance.Runtime.acquiredKarmaCards;

    protected override void Created()
    {
        Object.GetAllInChildren(_rows, alsoInactive: true);
        Object.Need<Button>().Clicked += ShowCards;
    }

    protected override void Enabled()
    {
        KarmaManager.Instance.OnNegativeProgressChanged += Refresh;
        EventManager.Instance.OnPlayerSpawned += HeroCame;
        Refresh();
    }

    protected override void Disabled()
    {
        KarmaManager.Instance.OnNegativeProgressChanged -= Refresh;
        EventManager.Instance.OnPlayerSpawned -= HeroCame;
    }

    protected override void Update()
    {
        if (_known != Now)
            Refresh();
    }

    static void ShowCards()
    {
        if (GameManager.Instance.ActivePlayer is { } hero)
            PopupCanvasManager.Instance.blessInventoryController.Open(hero, showsCards: true);
    }

    void HeroCame(Player hero) => Refresh();

    void Refresh()
    {
        _known = Now;
        // Those that end first come first. What a card has taken once and for all is no news any more.
        string[] shown =
        [
            .. Taken
                .Where(static card => card.HasActiveNegative)
                .OrderBy(static card => card.NegativeFloorsLeft ?? int.MaxValue)
                .Select(ToRow)
                .OfType<string>(),
        ];
        for (int row = 0; row < _rows.Count; row++)
        {
            _rows[row].Object.IsOn = row < shown.Length;
            _rows[row].Value = shown.ElementAtOrDefault(row) ?? "";
        }
        bool isEmpty = shown.Length == 0;
        Object.Need<Button>().isPressable = !isEmpty;
        // Nobody sees it then, and clicks there are meant for the floor.
        Object.Need<Engine.Group>().letsThrough = isEmpty;
    }

    /// <summary>
    /// The sign of the price, and its floors if it ends before the run; null for one that doesn't last.
    /// </summary>
    static string? ToRow(KarmaCardSaveData card)
    {
        if (
            KarmaManager.Instance.GetEffectById(card.negativeId)
            is not KarmaNegativeEffect { ReapplyOnRespawn: true } price
        )
            return null;
        string sign = Sign().Match(price.GetDescription()).Value;
        return card.NegativeFloorsLeft is { } floors && !KarmaDescriptionSuffix.OutlastsRun(floors)
            ? $"{sign} {floors}<floors-left><sprite=icons/stairs></floors-left>"
            : sign;
    }

    [GeneratedRegex("<sprite=.*?>")]
    private static partial Regex Sign();
}
