using Engine;

/// <summary>
/// A blessing in the codex. One that the player has never held is only a silhouette, and can't be opened.
/// </summary>
public sealed class BlessDictionarySlotUI : Component
{
    public required Button button;
    public required Image icon,
        tile,
        sign;
    public required Box hollow,
        newPin;

    /// <summary>Show the other signs that the blessing may have on the board, in their colours.</summary>
    public required Image[] otherTiles,
        otherSigns;

    /// <summary>The colour of the silhouette of a blessing that was never held.</summary>
    public required Color print;

    Bless _blessing = null!; // Setup comes before anybody sees a cell.
    ICollection<int> _new = [];

    static TagColorMapping Colors => BingoManager.Instance.colorMapping;

    public int BlessItemId => _blessing.itemID;

    /// <param name="areNew">
    /// The blessings marked as new. When the player opens this one, it is removed from them.
    /// </param>
    public void Setup(Bless blessing, bool isDiscovered, ICollection<int> areNew)
    {
        _blessing = blessing;
        _new = areNew;
        icon.picture = blessing.itemIcon;
        icon.flash = isDiscovered ? 0 : 1;
        icon.flashColor = print;
        tile.Object.IsOn = isDiscovered;
        hollow.Object.IsOn = !isDiscovered;
        newPin.Object.IsOn = isDiscovered && areNew.Contains(blessing.itemID);
        button.isPressable = isDiscovered;
        // On the board a blessing has one of these signs.
        BlessTag[] tags =
        [
            .. blessing
                .buffEffect.possibleConditions.Select(static one => one.possibleTag)
                .Where(static tag => tag != BlessTag.Joker),
        ];
        Sign(tile, sign, tags.Length > 0 ? tags[0] : null);
        sign.Object.IsOn = isDiscovered && sign.picture is not null;
        for (int i = 0; i < otherTiles.Length; i++)
        {
            bool isThere = i + 1 < tags.Length;
            otherTiles[i].Object.IsOn = isDiscovered && isThere;
            Sign(otherTiles[i], otherSigns[i], isThere ? tags[i + 1] : null);
        }
    }

    protected override void Created() => button.Clicked += ShowDetails;

    static void Sign(Image plate, Image mark, BlessTag? tag)
    {
        plate.tint = tag is { } known ? Colors.GetColorByTag(known) : Color.White;
        mark.picture = tag is null ? null : Colors.tagImages[(int)tag];
    }

    /// <summary>
    /// Opens the details. They list all tags, beginning with the one whose colour the blessing has here.
    /// </summary>
    void ShowDetails()
    {
        _new.Remove(_blessing.itemID);
        newPin.Object.IsOn = false;
        var shown = new BlessInstance(_blessing, tagsToActivate: -1);
        shown.ActiveTags.Clear();
        shown.AddAllTags();
        PopupCanvasManager.Instance.ShowBlessInfoPopup(shown, Object.Position);
    }
}
