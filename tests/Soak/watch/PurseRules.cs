/*
 * Watches what the player owns and compares each change with the numbers he could read in popups,
 * reward windows and the result of a run. Price records a look at his belongings on each call, and
 * Reward searches those looks, so it finds nothing to say until Price has run. Result keeps its
 * own two tables from the run until he is home, and Carried remembers only the last room and what
 * he had there. The helpers below turn the texts of a window into numbers.
 */
using System.Text.RegularExpressions;
using Engine;
using OutGame.Auth;

/// <summary>Nobody pays or gets anything else than what he has read.</summary>
sealed partial class PurseRules
{
    /// <summary>
    /// Limits how far back Reward can search, since the oldest look is dropped beyond this.
    /// </summary>
    const int MostLooks = 60;

    /// <summary>What he owned at the last looks, and which numbers stood on something to press in a popup.</summary>
    readonly List<(Dictionary<ItemIDType, int> Owned, HashSet<int>? Prices)> _looks = [];

    /// <summary>What the last result has shown, and what he owned once the run had begun.</summary>
    Dictionary<ItemIDType, int> _won = [],
        _before = [];
    RoomController? _room;
    (int Gold, int Keys, int Pickaxes) _carried;

    /// <summary>
    /// Compares the last look with now, and only when both saw a popup with prices. If gold falls
    /// from 500 to 380, then 120 must have stood on something to press in one of the recent looks.
    /// </summary>
    [Rule("a payment costs what its button says")]
    public string? Price(ItemManager things)
    {
        const int LooksUntilPaid = 8;
        Dictionary<ItemIDType, int> owned = Owned(things);
        HashSet<int>? prices = PricesOn(UIManager.Instance.CurrentOpenPopup);
        string? wrong = null;
        if (prices is not null && _looks.Count > 0 && _looks[^1] is { Prices: not null, Owned: var before })
        {
            HashSet<int> read = [.. _looks.TakeLast(LooksUntilPaid).SelectMany(static look => look.Prices ?? [])];
            foreach ((ItemIDType item, int count) in owned)
                // A single thing is used without a number.
                if (before[item] - count is > 1 and var paid && !read.Contains(paid))
                    wrong = $"{paid} {item} are gone, and there stood {string.Join(", ", read.Order())}";
        }
        // Added only after the comparison, which needs the last entry to be the previous look.
        _looks.Add((owned, prices));
        if (_looks.Count > MostLooks)
            _looks.RemoveAt(0);
        return wrong;
    }

    [Rule("a window of rewards shows what was added", 3)]
    public string? Reward(RewardPopup popup)
    {
        // The gain may have come at any remembered look. With 10, 10 and 15 owned, a window
        // showing 5 is right, because 15 - 10 is 5.
        foreach ((ItemIDType item, int count) in ShownIn(popup.Object))
            if (_looks.Count > 0 && !_looks.Exists(look => _looks[^1].Owned[item] - look.Owned[item] == count))
                return $"It shows {count} {item}, and he has {_looks[^1].Owned[item]} after {_looks[0].Owned[item]}";
        return null;
    }

    /// <summary>
    /// Goes through three stages: reads the result while it is visible, lowers the starting amounts
    /// during a run, and at home strikes off each item whose gain fits. If 100 fell to 90 on the
    /// way in and the result shows 15, he must have 105.
    /// </summary>
    [Rule("he gets what the result of a run shows", 2)]
    public string? Result(GameManager play)
    {
        if (TransitionCanvasManager.Instance.IsResultPanelVisible())
            _won = ShownIn(TransitionCanvasManager.Instance.resultPanel.Object);
        else if (Whereabouts.IsInRun)
        {
            _won = [];
            // What the way in has cost may be given back.
            foreach ((ItemIDType item, int count) in Owned(ItemManager.Instance))
                _before[item] = Math.Min(count, _before.GetValueOrDefault(item, count));
        }
        // Without an account nothing is paid.
        else if (Whereabouts.IsHome && AuthManager.Instance.IsServerSessionReady)
            foreach ((ItemIDType item, int count) in _won)
                if (ItemManager.Instance.GetItemCount(item) - _before[item] is var more && more == count)
                    _won.Remove(item);
                else
                    return $"It has shown {count} {item}, and there are {more} more";
        // Refreshes the starting amounts only when no reward is outstanding, or the gain still to
        // be checked would vanish from the difference.
        if (_won.Count == 0 && Whereabouts.IsHome)
            _before = Owned(ItemManager.Instance);
        return null;
    }

    [Rule("nothing he carries is lost between two rooms")]
    public string? Carried(RoomController room)
    {
        ItemManager things = ItemManager.Instance;
        (int Gold, int Keys, int Pickaxes) before = _carried,
            now = _carried = (things.Gold, things.Keys, things.Pickaxes);
        // Amounts may fall within a room, so they are compared only at the first look into another
        // one.
        bool isNext = _room != room && _room is not null && Whereabouts.IsInRun;
        // Forgetting the room outside a run keeps the first room of the next run from being
        // compared with the old one.
        _room = Whereabouts.IsInRun ? room : null;
        return isNext && (now.Gold < before.Gold || now.Keys < before.Keys || now.Pickaxes < before.Pickaxes)
            ? $"He had {before} and has {now}"
            : null;
    }

    public static Dictionary<ItemIDType, int> Owned(ItemManager things) =>
        Enum.GetValues<ItemIDType>()
            .Where(static item => AccountItems.Of(item) is { Count: not null } || item == ItemIDType.GoldCoin)
            .ToDictionary(static item => item, things.GetItemCount);

    /// <summary>
    /// Null means that prices don't apply, and Price then compares nothing. An empty set means a
    /// popup without numbers, where any loss of more than one is reported.
    /// </summary>
    static HashSet<int>? PricesOn(PopupUI? popup)
    {
        // What he uses or throws away has no price, and a card may take a share of what he has.
        if (popup is null or DestroyItemPopupUI or ItemUsePopupUI or KarmaSelectUI)
            return null;
        var elements = new List<Touchable>();
        popup.Object.GetAllInChildren(elements);
        return
        [
            .. elements
                .SelectMany(static element => TextsOf(element.Object))
                .SelectMany(static text => Number().Matches(text.Value))
                .Select(static number => Read(number.Value)),
        ];
    }

    /// <summary>Finds the things in a window that are shown with their count.</summary>
    static Dictionary<ItemIDType, int> ShownIn(SceneObject window)
    {
        // Items are recognised by the name of their icon, and counts of the same item add up:
        // cells with x5 and x10 give 15.
        var shown = new Dictionary<ItemIDType, int>();
        foreach (Text text in TextsOf(window).Where(static text => Times().IsMatch(text.Value)))
        {
            var images = new List<Image>();
            text.Object.Parent!.GetAllInChildren(images); // A text always lies in a cell.
            foreach (ItemIDType item in Owned(ItemManager.Instance).Keys)
                if (
                    DataManager.Instance.ItemDB.GetItemByID((int)item)?.itemIcon is { } icon
                    && images.Exists(image => image.picture?.Name == icon.Name)
                )
                    shown[item] = shown.GetValueOrDefault(item) + Read(text.Value);
        }
        return shown;
    }

    static List<Text> TextsOf(SceneObject at)
    {
        var texts = new List<Text>();
        at.GetAllInChildren(texts);
        return texts;
    }

    /// <summary>
    /// Drops all but the digits, so "x1,200" gives 1200. A number too big for an int gives 0.
    /// </summary>
    static int Read(string number) => int.TryParse(Separator().Replace(number, ""), out int read) ? read : 0;

    /// <summary>
    /// An ordinary space ends a number, so "3 / 5" gives 3 and 5, while "1,200" stays whole.
    /// </summary>
    [GeneratedRegex(@"\d[\d.,\u00a0\u202f]*")]
    private static partial Regex Number();

    /// <summary>
    /// The whole text must be a count: "x5" fits, but "x5 gems" doesn't.
    /// </summary>
    [GeneratedRegex(@"^x[\d.,\u00a0\u202f]+$")]
    private static partial Regex Times();

    [GeneratedRegex(@"\D")]
    private static partial Regex Separator();
}
