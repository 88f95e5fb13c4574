/*
 * Lists the blessings of the item database and offers the hero the one that is pressed. Load
 * prepares names, numbers and tags once, so Write only filters and draws them. A press on a card
 * leaves the tag to chance, while a tag button forces that tag. Typed digits gather in _typed,
 * apart from the search text, and Enter offers the blessing of that number and closes the panel.
 */
using System.Globalization;
using Engine;

/// <summary>Offers any blessing to the hero. Its number can be typed as well.</summary>
public sealed class BlessingsPage : CheatPage
{
    const int TagsInARow = 5;

    List<Known> _all = [];
    string _search = "",
        _typed = "";

    public override CheatCategory Category => CheatCategory.Blessings;

    /// <summary>
    /// Rich text is stripped from the names, so a search meets only the words that are read.
    /// Oblivion joins the tags of the conditions, and repeats are dropped: conditions with the tags
    /// A, B and A give A, B and Oblivion.
    /// </summary>
    public override void Load() =>
        _all = [
            .. DataManager
                .Instance.ItemDB.GetItemsByCategory(ItemCategory.Blessing)
                .OfType<Bless>()
                .OrderBy(blessing => blessing.itemID)
                .Select(blessing => new Known(
                    blessing,
                    BlessingInfoVisController.StripRichText(Game.Of<Texts>().Of(blessing.localizedName)),
                    blessing.itemID.ToString(CultureInfo.InvariantCulture),
                    [
                        .. blessing
                            .buffEffect.possibleConditions.Select(condition => condition.possibleTag)
                            .Append(BlessTag.Oblivion)
                            .Distinct(),
                    ]
                )),
        ];

    public override void Write(CheatPanel panel)
    {
        panel.NeedsRun();
        panel.Note("cheat.blessings.about");
        if (panel.Button("cheat.blessings.unlock"))
            LocalUnlocks.CheatUnlockAllBlessingsLocal();
        _search = panel.Search(_search);
        if (_typed.Length > 0)
        {
            panel.Title("cheat.name", _typed);
            panel.Note("cheat.blessings.enter");
        }
        if (_all.Count == 0)
        {
            panel.Note("cheat.blessings.none");
            return;
        }
        // Tells a search without a match from an empty database, which has its own note above.
        bool hasAny = false;
        foreach (Known one in _all)
        {
            if (!CheatManager.CheatSearchMatches(_search, one.Name, one.Blessing.Name, one.Number))
                continue;
            hasAny = true;
            Write(panel, one);
        }
        if (!hasAny)
            panel.Note("cheat.nothing_found");
    }

    public override void Press(Key key)
    {
        // The distance from the zero key is the digit itself: Digit7 - Digit0 is 7, which is
        // appended as "7". This needs the digit keys to stand in order in the enum.
        if (key is >= Key.Digit0 and <= Key.Digit9)
            _typed += key - Key.Digit0;
        else if (key is >= Key.Pad0 and <= Key.Pad9)
            _typed += key - Key.Pad0;
        else if (key == Key.Backspace && _typed.Length > 0)
            _typed = _typed[..^1];
        else if (key is Key.Enter or Key.PadEnter && int.TryParse(_typed, CultureInfo.InvariantCulture, out int number))
        {
            // Reached only if the text fits an int. Enter on an empty text, or on 99999999999,
            // changes nothing and leaves the panel open.
            _typed = "";
            AcquireBlessingByID(number);
            CheatManager.Instance.SetActivePanel(CheatPanelKind.None);
        }
    }

    static void Write(CheatPanel panel, Known one)
    {
        // The tags of the blessing before have left the panel at five columns.
        panel.Across(1);
        if (panel.Card(one.Blessing.itemIcon, "cheat.blessing", one.Number, one.Name))
        {
            AcquireBlessingByID(one.Blessing.itemID);
            CheatManager.SetMetaCheatStatus(Game.Of<Texts>().Format("cheat.blessing.waits", one.Name));
        }
        panel.Across(TagsInARow);
        foreach (BlessTag tag in one.Tags)
        {
            string name = Game.Of<Texts>().Get(BlessInfoPopup.NameOf(tag));
            // Oblivion only looks different. One press is enough for it too.
            bool isWanted =
                tag == BlessTag.Oblivion
                    ? panel.Danger("cheat.blessing.tag", name, one.Number)
                    : panel.Button("cheat.blessing.tag", name, one.Number);
            if (isWanted)
                AcquireBlessingWithTag(panel, one.Blessing, tag);
        }
    }

    /// <summary>Offers a blessing with one of its tags, which chance chooses.</summary>
    static void AcquireBlessingByID(int number) =>
        GameManager.Instance.ActivePlayer?.currentPlayerBlesses.AddBless(number);

    static void AcquireBlessingWithTag(CheatPanel panel, Bless blessing, BlessTag tag)
    {
        // Without a hero the panel stays open, since it closes only further below.
        if (GameManager.Instance.ActivePlayer?.currentPlayerBlesses is not { } owned)
            return;
        // Begins without an active tag, so chance adds none beside the forced one. The tag has to
        // be set before the blessing is offered.
        var given = new BlessInstance(blessing, tagsToActivate: 0);
        given.ForceSetTag(tag);
        panel.Close();
        owned.AddBless(given);
    }

    sealed record Known(Bless Blessing, string Name, string Number, IReadOnlyList<BlessTag> Tags);
}
