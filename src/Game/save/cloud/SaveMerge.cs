using System.Text;
using System.Text.Json;

/// <summary>
/// Merges two saves: this device's, and the server's copy of another device's. Each field comes from one of them, or
/// from both. Fields that the server owns are corrected by its own answers afterwards.
/// </summary>
public static class SaveMerge
{
    /// <summary>
    /// Null for a text with neither a run nor the records of a device. If it lacks what belongs to the account, that is
    /// taken from the save here.
    /// </summary>
    /// <exception cref="WireJsonException">The text is no JSON, or doesn't fit a save.</exception>
    public static GameSaveData? Read(SaveText text, string json, GameSaveData current)
    {
        GameSaveData copy = text.Read(json);
        HashSet<string> sections = SectionsOf(json);
        if (!sections.Contains(nameof(copy.local)) && !sections.Contains(nameof(copy.activeRun)))
            return null;
        if (!sections.Contains(nameof(copy.server)))
            copy.server = current.server;
        if (!sections.Contains(nameof(copy.persistent)))
            copy.persistent = current.persistent;
        return copy;
    }

    /// <summary>Changes the copy, and leaves the save of this device as it is.</summary>
    /// <param name="keepsRunEnd">
    /// Both saves are of the same player, who still has to be offered something after his last run here.
    /// </param>
    public static GameSaveData MergeIncomingSnapshotWithAuthorityGuard(
        GameSaveData current,
        GameSaveData copy,
        bool keepsRunEnd
    )
    {
        PlayTime.EnsureCounted(current);
        PlayTime.EnsureCounted(copy);
        MergeAccount(current.server, copy.server);
        StageBossKillService.PreserveObservedKill(current.activeRun, copy.activeRun);
        bool isLeftBehind = IsLeftBehind(current, copy);
        var bought = BoughtGoods.Of(copy);
        // A device on which nobody has played has nothing to add.
        if (HasPlayed(current))
        {
            DeviceMerge.Merge(current.local, copy.local, keepsRunEnd);
            // Otherwise the preparations for the next run are in the copy already, or were used up there.
            if (!isLeftBehind)
                RunMerge.KeepPrepared(
                    current.activeRun,
                    copy.activeRun,
                    keepsBought: !IsBoughtLeftBehind(current, copy)
                );
        }
        SaveCopyMark here = current.local.serverCopy,
            there = copy.local.serverCopy;
        CopiedPlace place = CopiedRun.Of(current).Place;
        // If the merge has added goods that were bought here, no copy has them yet.
        CopiedRun run = BoughtGoods.Of(copy).AreAllIn(bought) ? new(place, bought, there.Name) : new(place);
        copy.local.serverCopy = new()
        {
            device = here.device,
            number = here.number,
            // The copy may only have passed on a third one, of which this save must know, too.
            earlier = there.from.Length > 0 ? [.. here.earlier, there.from] : [.. here.earlier],
            seen = here.seen,
            from = there.Name,
            fromRun = copy.activeRun.runId,
            run = run.ToString(),
        };
        return copy;
    }

    /// <summary>Whether the other machine has gone on from exactly the run or camp that lies here.</summary>
    public static bool IsLeftBehind(GameSaveData current, GameSaveData copy) =>
        IsBuiltOnCopyFrom(current, copy) && CopiedRun.Of(current).Place == CopiedPlace.Of(current.activeRun);

    /// <summary>
    /// Whether the run in the other save, which had it from here, has ended here. A normal run counts as ended even if
    /// the player has come further there. One of another mode may wait here, so only its unchanged copy is ignored.
    /// </summary>
    public static bool HasEndedHere(GameSaveData current, GameSaveData copy) =>
        !current.activeRun.runInProgress
        && copy.activeRun.runInProgress
        && IsBuiltOnCopyFrom(current, copy)
        && (
            CopiedNormalRun(current, copy.activeRun) is not null
            || CopiedRun.Of(current).Place == CopiedPlace.Of(copy.activeRun)
        );

    /// <summary>
    /// Whether the normal run that goes on here has ended on the other machine, which had it from here. If that one
    /// couldn't go on with it, the player has only looked into the game there.
    /// </summary>
    public static bool HasEndedThere(GameSaveData current, GameSaveData copy) =>
        current.activeRun.runInProgress
        && !copy.activeRun.runInProgress
        && IsBuiltOnCopyFrom(current, copy)
        && CopiedNormalRun(current, current.activeRun) is { } left
        && left.TimesContinued < Continues.LimitOf(GameModeType.Normal);

    /// <summary>
    /// Whether somebody has played on this machine. What the server tells of the player, such as his lessons, says
    /// nothing about that.
    /// </summary>
    public static bool HasPlayed(GameSaveData save) =>
        save.local.runCount > 0 || save.activeRun.runInProgress || save.local.initialCharacterSelected;

    /// <summary>Whether the other machine has gone on from a copy with all goods that were bought here.</summary>
    static bool IsBoughtLeftBehind(GameSaveData current, GameSaveData copy)
    {
        var known = CopiedRun.Of(current);
        // What another run there holds was bought after it. In a copied camp only stones of resonance are used up, and
        // they must not come back from the other machine.
        bool hadRun = known.Place is PlaceInRun || copy.local.runCount > current.local.runCount;
        return known.Bought is { } bought
            && known.Holders.Any(copy.local.serverCopy.IsBuiltOn)
            && BoughtGoods.Of(current).AreAllIn(bought, hadRun);
    }

    static bool IsBuiltOnCopyFrom(GameSaveData current, GameSaveData copy)
    {
        SaveCopyMark here = current.local.serverCopy,
            there = copy.local.serverCopy;
        return there.from == here.Name || there.IsBuiltOn(here.device, here.number);
    }

    /// <summary>Where that run stood in the newest copy from here; null if it isn't there, or no normal run.</summary>
    static PlaceInRun? CopiedNormalRun(GameSaveData current, ActiveRunData run) =>
        run.progress.gameMode == GameModeType.Normal
        && CopiedRun.Of(current).Place is PlaceInRun place
        && place.Run == run.runId
            ? place
            : null;

    static void MergeAccount(ServerAuthorityData from, ServerAuthorityData to)
    {
        // The other device's text had no such part, and got ours.
        if (from == to)
            return;
        if (to.permanentLevels.Count == 0)
            to.permanentLevels = [.. from.permanentLevels];
        BlessingUnlocks.MergeFromBaseline(from, to);
        to.astraContentUnlockTutorialDone |= from.astraContentUnlockTutorialDone;
        to.shineCrystalFirstPurchaseGranted20 |= from.shineCrystalFirstPurchaseGranted20;
        to.shineCrystalFirstPurchaseGranted120 |= from.shineCrystalFirstPurchaseGranted120;
        to.shineCrystalFirstPurchaseGranted600 |= from.shineCrystalFirstPurchaseGranted600;
        to.shineCrystalFirstPurchaseGranted1200 |= from.shineCrystalFirstPurchaseGranted1200;
        to.shineCrystalFirstPurchaseGranted2000 |= from.shineCrystalFirstPurchaseGranted2000;
        to.shineCrystalFirstPurchaseGranted5000 |= from.shineCrystalFirstPurchaseGranted5000;
        to.shineCrystalFirstPurchaseStateLastSyncUtcTicks = Math.Max(
            from.shineCrystalFirstPurchaseStateLastSyncUtcTicks,
            to.shineCrystalFirstPurchaseStateLastSyncUtcTicks
        );
    }

    static HashSet<string> SectionsOf(string json)
    {
        var reader = new Utf8JsonReader(
            Encoding.UTF8.GetBytes(json),
            new JsonReaderOptions { MaxDepth = WireJson.MaxDepth }
        );
        HashSet<string> names = [];
        reader.Read();
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            string name = reader.GetString()!; // A property always has a name.
            reader.Read();
            if (reader.TokenType == JsonTokenType.StartObject)
                names.Add(name);
            reader.Skip();
        }
        return names;
    }
}
