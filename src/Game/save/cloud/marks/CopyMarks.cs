using Engine;
using OutGame.Auth;

/// <summary>
/// Gives each copy for the server its mark, and keeps the mark in the save true. The remarks on
/// <see cref="SaveCopyMark"/> list what changes it, in the order of the methods here.
/// </summary>
sealed class CopyMarks
{
    /// <summary>
    /// How many starts a save remembers, on all devices together. After more than these, things come back to a device
    /// that stayed off meanwhile, though they are used up. The names go in one line to the server, so they can't be
    /// without end.
    /// </summary>
    const int RememberedStarts = 128;

    /// <summary>
    /// The name of the last copy of which the server has said that it came. It isn't in the save, which is on the disk
    /// before its copy is sent, and is the last one when the game closes. If this name gets lost, the next start sends
    /// one copy more.
    /// </summary>
    const string ArrivedPrefsKey = "save_copy_taken";

    /// <summary>
    /// The marks of all copies on which another device's save may be built, oldest first: the newest one of which the
    /// server has said that it came, and those after it. An answer may have got lost, and a refused copy may have come
    /// there by <see cref="NextJoined"/>.
    /// </summary>
    readonly List<SaveCopyMark> _recent = [];

    /// <summary>
    /// The name that all copies of this start of the game share; null before the first one. Two devices may have begun
    /// with the same folder, and their copies must not look alike.
    /// </summary>
    string? _name;

    /// <summary>How many copies have that name. No number is given twice, even after <see cref="GoBack"/>.</summary>
    int _made;

    static KeyValueStore Settings => Game.Of<KeyValueStore>();

    /// <summary>Marks the save as the next copy, and returns a copy of that mark for sending.</summary>
    public SaveCopyMark Next(GameSaveData save)
    {
        SaveCopyMark mark = save.local.serverCopy;
        if (mark.device != _name)
            Rename(mark);
        mark.number = ++_made;
        mark.run = new NewestCopy(CopiedPlace.Of(save.activeRun), CopiedThings.Of(save), HoldersOf(save)).ToString();
        SaveCopyMark copy = mark.Copy();
        _recent.Add(copy);
        return copy;
    }

    /// <summary>
    /// Like <see cref="Next"/>, for a save that goes only to the server: the one here, of which it has refused the
    /// copy, merged with the one that it has.
    /// </summary>
    public static SaveCopyMark NextJoined(GameSaveData both, SaveCopyMark refused)
    {
        // By this name, GoBack later finds that the refused copy is in that save.
        both.local.serverCopy.earlier.Add(refused.Name);
        // Under a name of its own, since this game may go on and send other copies.
        return new CopyMarks().Next(both);
    }

    /// <summary>
    /// Called when the server has sent another device's save. Copies from here that came too late for that are lost, so
    /// the save here counts again as the newest one with which the player has gone on there. That may also be a later
    /// one than now: a copy that the server has refused, but then got with both saves in one.
    /// </summary>
    /// <param name="mark">The one in the save here.</param>
    public void GoBack(SaveCopyMark mark, SaveCopyMark there)
    {
        // No copy of this save was made since the game has started.
        if (FindRecent(mark) < 0)
            return;
        SaveCopyMark newest = _recent.FindLast(copy => there.IsPlayedOnFrom(copy.Name)) ?? _recent[0];
        // The mark here may also know of saves that were merged since that copy.
        if (newest.Name == mark.Name)
            return;
        mark.device = newest.device;
        mark.number = newest.number;
        mark.earlier = newest.earlier;
        mark.run = newest.run;
    }

    /// <summary>
    /// Tells the save that holds both what either knows of the copies. The first table of marks in docs/copies.md shows
    /// that.
    /// </summary>
    public static void JoinMarks(Handover saves, GameSaveData both)
    {
        (SavedDevice here, SavedDevice there) = (saves.Here, saves.There);
        NewestCopy newest = CountThings(saves, both);
        // Whoever has made one of these copies must find its name, or what was bought there and is used up by now would
        // come back. So those count, too, that either save has only passed on. After many starts the first names are
        // forgotten, and those that only this save still has are mostly the oldest.
        both.local.serverCopy = new()
        {
            device = here.Mark.device,
            number = here.Mark.number,
            earlier = [.. here.Sources.Union(there.Sources)],
            seen = here.Mark.seen,
            from = there.Mark.Name,
            // A copy may also bring a run back that he has left here, and hasn't touched elsewhere.
            fromRun = CopiedPlace.Of(both.activeRun) == here.Place ? here.Mark.fromRun : both.activeRun.runId,
            thingsFrom = [.. here.Mark.thingsFrom.Union(there.Mark.thingsFrom)],
            run = newest.ToString(),
        };
    }

    /// <summary>
    /// Tells the save here that it has what lay ready in the other one, whose run goes on there, as the second table of
    /// marks shows. The other device would give that up if this save named its copy among those that went into it.
    /// </summary>
    /// <param name="both">The save here, which has those things already.</param>
    public static void JoinThings(Handover saves, GameSaveData both)
    {
        SavedDevice there = saves.There;
        SaveCopyMark mark = both.local.serverCopy;
        mark.thingsFrom = [.. mark.thingsFrom.Union([.. there.Mark.thingsFrom, .. there.Sources, there.Mark.Name])];
        if (CountThings(saves, both) is { Things: not null } newest)
            mark.run = newest.ToString();
    }

    /// <summary>Called when the server has said that a copy came.</summary>
    /// <param name="mark">The one in the save here.</param>
    public void Confirm(SaveCopyMark copy, SaveCopyMark mark)
    {
        _recent.RemoveRange(0, Math.Max(0, FindRecent(copy)));
        Settings.SetText(ArrivedPrefsKey, copy.Name);
        // This copy has replaced the one that was to be ignored, so the next one of another device counts again.
        if (mark.seen == SaveCopyMark.Any)
            mark.AskAgain();
    }

    /// <summary>
    /// Whether the server is known to have what was bought in this camp, and nothing that is used up.
    /// </summary>
    public bool AreThingsSent(GameSaveData save)
    {
        SaveCopyMark mark = save.local.serverCopy;
        // No copy was ever made or taken over.
        if (mark.run.Length == 0)
            return !ReadyThing.AllIn(save.activeRun).Any(thing => thing.LiesReadyIn(save.activeRun));
        // Without a name of its own, this save came from another device's copy.
        return (mark.device.Length == 0 || mark.Name == Settings.GetText(ArrivedPrefsKey))
            && CopiedThings.Of(save) == NewestCopy.Of(save.local).Things;
    }

    int FindRecent(SaveCopyMark mark) => _recent.FindIndex(copy => copy.Name == mark.Name);

    void Rename(SaveCopyMark mark)
    {
        int at = FindRecent(mark);
        if (at < 0)
        {
            _recent.Clear();
            _recent.Add(mark.Copy());
        }
        // After GoBack, the later copies stay: another save may still turn out to be built on them.
        else
            _recent[at] = mark.Copy();
        if (mark.device.Length > 0)
            mark.earlier = [.. mark.earlier.TakeLast(RememberedStarts - 1), mark.Name];
        mark.thingsFrom = [.. mark.thingsFrom.TakeLast(RememberedStarts)];
        _name = IdentityService.NewSecret()[..16];
        mark.device = _name;
        _made = 0;
    }

    /// <summary>
    /// The copies that hold what was bought. The newest alone isn't enough: if it gets lost, another device goes on
    /// from an earlier one.
    /// </summary>
    static IReadOnlyList<string> HoldersOf(GameSaveData save)
    {
        SaveCopyMark mark = save.local.serverCopy;
        var before = NewestCopy.Of(save.local);
        IReadOnlyList<string> known = before.Things?.HaveAllOf(save) == true ? before.Holders : [];
        return known.Any(name => name.StartsWith(mark.device + "/", StringComparison.Ordinal))
            ? known
            : [.. known.TakeLast(RememberedStarts - 1), mark.Name];
    }

    /// <summary>
    /// Counts the runs of both devices, and returns what this one then remembers of its newest copy: which copies have
    /// the things that now lie in both saves.
    /// </summary>
    static NewestCopy CountThings(Handover saves, GameSaveData both)
    {
        (SavedDevice here, SavedDevice there) = (saves.Here, saves.There);
        // Whoever knows a copy has counted at least its runs. So what he buys after the next one never looks like what
        // lay ready in that copy.
        both.local.normalRunCount = Math.Max(here.Runs, there.Runs);
        // The things from there lie here under the new number. In the second table, n0 becomes n1.
        int added = both.local.normalRunCount - there.Runs;
        CopiedThings things = there.Things with { Runs = there.Things.Runs + added };
        // If the merge has added something that was bought here, no copy has them yet.
        if (!things.HaveAllOf(both))
            return new(here.Newest.Place);
        return new(
            here.Newest.Place,
            things,
            there.Newest.Holders is { Count: > 0 } holders ? holders : [there.Mark.Name]
        );
    }
}
