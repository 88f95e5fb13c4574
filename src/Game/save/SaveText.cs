using System.Buffers;
using System.Text;
using System.Text.Json;
using Engine;

/// <summary>Turns saves into text and back. Fields that a text lacks have the values of a new save.</summary>
public sealed class SaveText
{
    // A full save has about half a million characters, so a text as long as this is something else.
    const int MostCharacters = 32 * 1024 * 1024;

    readonly WireJson _json = new() { KeepsUnknown = true };

    public string Write(GameSaveData save) => _json.Write(save);

    public void Write(GameSaveData save, IBufferWriter<byte> into) => _json.Write(save, into);

    /// <summary>A copy that shares nothing with the record.</summary>
    public T Copy<T>(T record)
        where T : class => _json.Copy(record);

    /// <summary>A save like this one, with another run.</summary>
    public GameSaveData With(GameSaveData save, ActiveRunData run)
    {
        GameSaveData other = new()
        {
            version = save.version,
            server = save.server,
            persistent = save.persistent,
            activeRun = run,
            local = save.local,
        };
        _json.PassUnknown(save, other);
        return other;
    }

    public GameSaveData Read(string json) => Read(Encoding.UTF8.GetBytes(json));

    public GameSaveData Read(ReadOnlySpan<byte> json)
    {
        GameSaveData save = NewSave.Create();
        _json.ReadInto(json, save);
        ForgetEmptyRecords(save);
        return save;
    }

    /// <summary>Reads and repairs a save. Null for a text that is no whole save.</summary>
    public GameSaveData? TryRead(string json)
    {
        try
        {
            if (json.Length > MostCharacters || json.AsSpan().TrimStart() is not ['{', ..])
                return Refuse("It is no save.");
            byte[] text = Encoding.UTF8.GetBytes(json);
            if (!HasPartOfSave(text))
                return Refuse("It holds nothing of a save.");
            GameSaveData save = Read(text);
            SaveRepairs.Repair(save);
            return save;
        }
        catch (Exception problem)
        {
            return Refuse(problem.Message);
        }
    }

    /// <summary>
    /// Only warns, since a game that was killed while it saved leaves half a save beside the whole one.
    /// </summary>
    static GameSaveData? Refuse(string reason)
    {
        Log.Warning($"[save] not a whole save: {reason}");
        return null;
    }

    /// <summary>
    /// Any text between two braces can be read, even an empty one. Without this check it would take the place of the
    /// good copy beside it.
    /// </summary>
    static bool HasPartOfSave(ReadOnlySpan<byte> json)
    {
        var reader = new Utf8JsonReader(json, new() { MaxDepth = WireJson.MaxDepth });
        reader.Read();
        for (; reader.Read() && reader.TokenType == JsonTokenType.PropertyName; reader.Skip())
            if (
                reader.ValueTextEquals(nameof(GameSaveData.server))
                || reader.ValueTextEquals(nameof(GameSaveData.activeRun))
                || reader.ValueTextEquals(nameof(GameSaveData.local))
            )
                return true;
        return false;
    }

    /// <summary>
    /// Where a record is absent, a file may hold one with nothing but default values. Those are taken away here, so
    /// that all other code can rely on null.
    /// </summary>
    static void ForgetEmptyRecords(GameSaveData save)
    {
        ActiveRunData run = save.activeRun;
        ProgressSave progress = run.progress;
        if (run.campaignRoute is { IsValid: false })
            run.campaignRoute = null;
        if (save.local.lastEnteredCampaignRoute is { IsValid: false })
            save.local.lastEnteredCampaignRoute = null;
        if (run.runContentPolicy is { schemaVersion: 0 })
            run.runContentPolicy = null;
        if (progress.currentStageData is { roomSequence.Count: 0 })
            progress.currentStageData = null;
        if (progress.classicRun is { selectedStages.Count: 0, chapterId: "" })
            progress.classicRun = null;
        if (progress.pendingNormalRunCampBlessing is { itemId: < 1 })
            progress.pendingNormalRunCampBlessing = null;
        if (
            progress.campHubBingoPlacement is
            { campBlessSeed: 0, campTempleBlessingConsumedThisCycle: false, resonanceBlessings.Count: 0 }
        )
            progress.campHubBingoPlacement = null;
        foreach (AchievementDefinitionEntry achievement in save.server.achievementDefinitionEntries)
        foreach (AchievementTierDefinitionEntry tier in achievement.tiers)
            if (tier.reward is { rewardKey: null or "" })
                tier.reward = null;
        foreach (RoomMinimalSave room in progress.rooms)
        foreach (AltarBlessOfferSave offer in room.altarBlessOffers)
            if (offer.blessing is { itemId: < 1 })
                offer.blessing = null;
    }
}
