using Engine;

/// <summary>Where things are spent, and what has to be open for it.</summary>
[Folder("item-uses", Many = true)]
public sealed class ItemUse : ContentRecord
{
    /// <summary>The word on its door, if it has one.</summary>
    public required TextRecord place;

    /// <summary>The door of the camp that leads there.</summary>
    public CampUnlock door = CampUnlock.Always;

    /// <summary>What they open themselves.</summary>
    public GameModeType? mode;

    /// <summary>
    /// "Modes, after you clear stage 3", or "Astra: opens soon in the camp" while a lesson has yet to lead there.
    /// </summary>
    public string Written
    {
        get
        {
            Texts texts = Game.Of<Texts>();
            int stage = mode is { } opened ? ModeUnlocks.StageFor(opened) : CampUnlocks.StageFor(door);
            if (stage > ModeUnlocks.Cleared)
                return texts.Format("item-use.from", texts.Of(place), stage);
            if (stage == 0 && !CampUnlocks.Has(door))
                return texts.Format("item-use.soon", texts.Of(place));
            return texts.Of(place);
        }
    }
}
