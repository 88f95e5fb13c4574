/// <summary>
/// Merges what the player has bought for his next run when the saves of two devices meet, one <see cref="ReadyThing"/>
/// beside the other.
/// </summary>
public static class ReadyThings
{
    /// <summary>
    /// Adds to the save that goes on what the other one has for the next run, and takes away what was used up there. It
    /// is the same whichever of them that is, and wherever he is on either device.
    /// </summary>
    /// <param name="from">What it has is lost otherwise.</param>
    /// <param name="to">The save that goes on.</param>
    /// <param name="isHere">Whether the save of this device goes on.</param>
    /// <param name="shared">What both devices have had, as <see cref="Handover.Shared"/> knows.</param>
    /// <returns>
    /// False if the save that goes on has refused all that lay ready in the other one, since its own things are new.
    /// </returns>
    public static bool Merge(GameSaveData from, GameSaveData to, bool isHere, IReadOnlyCollection<CopiedThings> shared)
    {
        // All are looked at before the first one changes the save.
        (ReadyThing Thing, ReadyState Own, ReadyState Others)[] things =
        [
            .. ReadyThing
                .AllIn(to.activeRun, from.activeRun)
                .Select(thing => (thing, StateOf(thing, to), StateOf(thing, from))),
        ];
        foreach ((ReadyThing thing, ReadyState own, ReadyState others) in things)
            if (IsReplaced(own, others, isHere))
                thing.TakeFromElsewhere(from.activeRun, to.activeRun);
        var offered = Array.FindAll(things, static thing => thing.Others != ReadyState.None);
        return offered.Length == 0
            || Array.Exists(offered, thing =>
                thing.Others == ReadyState.Shared || IsReplaced(thing.Own, thing.Others, isHere)
            );

        ReadyState StateOf(ReadyThing thing, GameSaveData save)
        {
            if (!thing.LiesReadyIn(save.activeRun))
                return ReadyState.None;
            return shared.Any(copy => thing.WasIn(copy, save)) ? ReadyState.Shared : ReadyState.New;
        }
    }

    /// <summary>
    /// Whether the save that goes on gives up its own for what the other one has. New things count before all others,
    /// and those that both have had only until either has used them up.
    /// </summary>
    /// <param name="isHere">
    /// Whether the save of this device goes on. If both have new ones, those here count, since he is here now.
    /// </param>
    public static bool IsReplaced(ReadyState own, ReadyState others, bool isHere) =>
        others == ReadyState.New
            ? own != ReadyState.New || !isHere
            : own == ReadyState.Shared && others == ReadyState.None;
}
