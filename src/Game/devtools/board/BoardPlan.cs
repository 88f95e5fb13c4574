/// <summary>A board to try things on: what lies there, what is cursed, and which blessings come next.</summary>
[Folder("playground/boards")]
public sealed class BoardPlan : ContentRecord
{
    public BingoSize size = BingoSize.Size4x4;
    public required List<LaidBlessing> laid;
    public required List<LaidBlessing> offers;
    public int[] curses = [],
        locked = [];
}

public sealed class LaidBlessing
{
    public required Bless blessing;
    public BlessTag tag;

    /// <summary>Counted row by row. Not used for a blessing that is offered.</summary>
    public int slot;

    public BlessInstance Make()
    {
        var made = new BlessInstance(blessing, tagsToActivate: 1);
        made.ForceSetTag(tag);
        return made;
    }
}
