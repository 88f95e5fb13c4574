/// <summary>
/// What the player has bought for his next run, one <see cref="ReadyThing"/> beside the other: merges it when two saves
/// meet, and takes it along when he goes from one place to another.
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
    /// <returns>False if nothing that lies ready in the other save does so in this one, which has new things.</returns>
    public static bool Merge(GameSaveData from, GameSaveData to, bool isHere, IReadOnlyCollection<CopiedThings> shared)
    {
        // All are looked at before the first one changes the save.
        (ReadyThing Thing, ReadyState Own, ReadyState Others)[] things =
        [
            .. ReadyThing
                .AllIn(to.activeRun, from.activeRun)
                .Select(thing => (thing, StateOf(thing, to), StateOf(thing, from))),
        ];
        bool hasAny = false,
            hasRefused = false;
        foreach ((ReadyThing thing, ReadyState own, ReadyState others) in things)
        {
            bool isReplaced = IsReplaced(own, others, isHere);
            if (isReplaced)
                thing.Take(from.activeRun, to.activeRun);
            bool isRefused = others == ReadyState.New && !isReplaced;
            hasRefused |= isRefused;
            hasAny |= others != ReadyState.None && !isRefused;
        }
        return hasAny || !hasRefused;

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

    /// <summary>
    /// Called when <see cref="Merge"/> has changed the run that goes on here. Brings the same to all other places where
    /// this game looks for it.
    /// </summary>
    /// <param name="kept">The run as the file has it.</param>
    public static void Spread(ActiveRunData kept, SaveLoadDataManager save)
    {
        ActiveRunData played = save.ActiveRun;
        // Of a run that can't go on after a break, the file gets a copy. That is dropped on the way home, and what lies
        // ready would be gone with it.
        if (kept != played)
        {
            // That copy is older than what bosses have brought since.
            GainsMerge.MergeOfBosses(played.progress, kept.progress, save.Local);
            Copy(kept, played);
        }
        // If he plays another mode, he comes back to the camp as he has left it.
        if (GameManager.Instance.Home.LeftBehind is not { } camp)
            return;
        foreach (ReadyThing thing in ReadyThing.AllIn(kept))
            thing.Copy(ReadyInventory.Of(kept), camp.inventory);
        // Stones lie on the board, and not in the inventory. The way home lays those that the save still has there.
        if (kept.progress.campHubBingoPlacement is not null)
            camp.player.ownedBlessings.RemoveAll(CampBoard.IsStoneOfResonance);
    }

    /// <summary>Called when a new stay in the camp begins.</summary>
    public static void TakeHome(SaveLoadDataManager save)
    {
        ActiveRunData run = save.ActiveRun;
        if (ReadyInventory.IsEmpty(run.boughtForLater))
            return;
        foreach (ReadyThing thing in ReadyThing.AllIn(run))
            thing.Copy(run.boughtForLater, run.inventory);
        run.boughtForLater = new();
        save.SyncRuntimeRunCurrencyFromActiveRun();
    }

    /// <summary>
    /// Called when the player leaves the camp for an old run of another mode. The save then holds only that run, and he
    /// may have been to Hazel since it was left.
    /// </summary>
    public static void TakeAlong(ActiveRunData camp, ActiveRunData run) => Copy(camp, run);

    /// <summary>Makes all that lies ready the same in another record of the same game.</summary>
    static void Copy(ActiveRunData from, ActiveRunData to)
    {
        foreach (ReadyThing thing in ReadyThing.AllIn(from, to).ToArray())
            thing.Copy(from, to);
        // Blessings from bosses wait there, too, and perhaps he wasn't told of them yet.
        to.progress.pendingCampPriorityBlessItemIds = [.. from.progress.pendingCampPriorityBlessItemIds];
        to.progress.pendingCampBossBlessingUnlockNotificationItemIds =
        [
            .. from.progress.pendingCampBossBlessingUnlockNotificationItemIds,
        ];
    }
}
