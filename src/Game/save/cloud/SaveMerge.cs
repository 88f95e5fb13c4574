using System.Text;
using System.Text.Json;

/// <summary>
/// Makes one save of two: that of this device and the server's copy of another one's. Each field has its own direction.
/// What the server owns is corrected by its own answers afterwards.
/// </summary>
public static class SaveMerge
{
    /// <summary>
    /// Null for a text that holds nothing of a save. Sections that it lacks are those of this device.
    /// </summary>
    /// <exception cref="WireJsonException">It is no JSON, or doesn't fit.</exception>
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
    /// Both are of the same player, who is still to be told how his last run here has ended.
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
        string bought = DescribeBought(copy);
        // A new machine has nothing to say: its player stands where he has stopped, and looks as he did.
        if (HasPlayed(current))
        {
            DeviceMerge.Merge(current.local, copy.local, keepsRunEnd);
            // What he had prepared here is in the copy, or was used up there.
            if (!isLeftBehind)
                RunMerge.KeepPrepared(
                    current.activeRun,
                    copy.activeRun,
                    keepsBought: !IsBoughtLeftBehind(current, copy)
                );
        }
        SaveCopyMark here = current.local.serverCopy;
        string from = copy.local.serverCopy.Name;
        string place = CopiedRun.Parse(here.run).Place;
        // With something else that was bought here, this save has more than any copy.
        CopiedRun run = DescribeBought(copy) == bought ? new(place, bought, from) : new(place);
        copy.local.serverCopy = new()
        {
            device = here.device,
            number = here.number,
            earlier = [.. here.earlier],
            seen = here.seen,
            from = from,
            fromRun = copy.activeRun.runId,
            run = run.ToString(),
        };
        return copy;
    }

    /// <summary>
    /// The other machine has begun with just what lies here, whatever became of the run or the camp there.
    /// </summary>
    public static bool IsLeftBehind(GameSaveData current, GameSaveData copy)
    {
        SaveCopyMark here = current.local.serverCopy;
        SaveCopyMark there = copy.local.serverCopy;
        bool wentOn = there.from == here.Name || there.IsBuiltOn(here.device, here.number);
        return wentOn && CopiedRun.Parse(here.run).Place == RunMerge.Describe(current.activeRun);
    }

    /// <summary>What the server tells of its player, such as his lessons, says nothing about this machine.</summary>
    public static bool HasPlayed(GameSaveData save) =>
        save.local.runCount > 0 || save.activeRun.runInProgress || save.local.initialCharacterSelected;

    /// <summary>Nothing was bought or used up here since a copy that the other machine has gone on from.</summary>
    static bool IsBoughtLeftBehind(GameSaveData current, GameSaveData copy) =>
        CopiedRun.Parse(current.local.serverCopy.run) is { Bought.Length: > 0 } known
        && known.Holders.Any(copy.local.serverCopy.IsBuiltOn)
        && RunMerge.IsNothingNew(known.Bought, DescribeBought(current));

    static string DescribeBought(GameSaveData save) => RunMerge.DescribeBought(save.activeRun, save.local.runCount);

    static void MergeAccount(ServerAuthorityData from, ServerAuthorityData to)
    {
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
            string name = reader.GetString()!; // It has one.
            reader.Read();
            if (reader.TokenType == JsonTokenType.StartObject)
                names.Add(name);
            reader.Skip();
        }
        return names;
    }
}
