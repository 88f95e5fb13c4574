using System.Text;
using System.Text.Json;

/// <summary>
/// Merges two saves: this device's, and the server's copy of another device's. The run or camp of one of them goes on,
/// and gets from the other one what must not be lost. All that is called for that changes the save that it calls "to".
/// Fields that the server owns are corrected by its own answers afterwards.
/// </summary>
public sealed class SaveMerge(GameSaveData here, GameSaveData there)
{
    /// <summary>Made with the merge, since that changes one of the saves.</summary>
    readonly Handover _handover = new(here, there);

    /// <summary>
    /// The other device's run or camp goes on. Changes its save into one that holds both, and returns that. The save
    /// here stays as it is.
    /// </summary>
    /// <param name="keepsRunEnd">
    /// Both saves are of the same player, who still has to be offered something after his last run here.
    /// </param>
    public GameSaveData IntoThere(bool keepsRunEnd)
    {
        PlayTime.EnsureCounted(here);
        PlayTime.EnsureCounted(there);
        StageBossKillService.PreserveObservedKill(here.activeRun, there.activeRun);
        // A device on which nobody has played has nothing to add.
        if (HasPlayed(here))
        {
            DeviceMerge.Merge(here.local, there.local, keepsRunEnd);
            // Otherwise the rest of this camp is in the other save already, or was used up there.
            if (!_handover.IsLeftBehind)
                CampMerge.Merge(here.activeRun, there.activeRun);
            ReadyThings.Merge(here, to: there, isHere: false, _handover.Shared);
        }
        GainsMerge.Merge(here, there);
        CopyMarks.JoinMarks(_handover, there);
        // Hazel waits for him only on the device where his run has ended, or he could spend its karma on both.
        if (!there.activeRun.runInProgress)
        {
            there.activeRun.progress.currentStageData = null;
            there.activeRun.runtimeKarmaPoints = 0;
        }
        return there;
    }

    /// <summary>
    /// The run or camp here goes on. Changes the save here into one that holds both. This device's choices and records
    /// are in it already.
    /// </summary>
    public void IntoHere()
    {
        GainsMerge.Merge(there, here);
        bool hasThings = ReadyThings.Merge(there, to: here, isHere: true, _handover.Shared);
        // All that counts of a camp is in this save now. A run isn't.
        if (!there.activeRun.runInProgress)
            CopyMarks.JoinMarks(_handover, here);
        // Otherwise the other device would give up for those here what he has bought there.
        else if (hasThings)
            CopyMarks.JoinThings(_handover, here);
    }

    /// <summary>
    /// Whether somebody has played on this device. What the server tells of the player, such as his lessons, says
    /// nothing about that.
    /// </summary>
    public static bool HasPlayed(GameSaveData save) =>
        save.local.runCount > 0 || save.activeRun.runInProgress || save.local.initialCharacterSelected;

    /// <summary>
    /// Null for a text with neither a run nor the records of a device. If it lacks what belongs to the account, that is
    /// taken from the save here.
    /// </summary>
    /// <exception cref="WireJsonException">The text is no JSON, or doesn't fit a save.</exception>
    public static GameSaveData? Read(SaveText text, string json, GameSaveData here)
    {
        GameSaveData there = text.Read(json);
        HashSet<string> sections = SectionsOf(json);
        if (!sections.Contains(nameof(there.local)) && !sections.Contains(nameof(there.activeRun)))
            return null;
        if (!sections.Contains(nameof(there.server)))
            there.server = here.server;
        if (!sections.Contains(nameof(there.persistent)))
            there.persistent = here.persistent;
        return there;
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
