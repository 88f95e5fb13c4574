using System.Buffers;
using System.Text;
using Engine;

/// <summary>Saves as text, and back. What a text doesn't name keeps the value of a new save.</summary>
public sealed class SaveText
{
    // A full save has about half a million characters. Whatever is this long is something else.
    const int MostCharacters = 32 * 1024 * 1024;

    readonly WireJson _json = new();

    public string Write(GameSaveData save) => _json.Write(save);
    public void Write(GameSaveData save, IBufferWriter<byte> into) => _json.Write(save, into);

    /// <summary>Shares nothing with the record.</summary>
    public T Copy<T>(T record) where T : class => _json.Copy(record);

    public GameSaveData Read(string json) => Read(Encoding.UTF8.GetBytes(json));

    public GameSaveData Read(ReadOnlySpan<byte> json)
    {
        GameSaveData save = NewSave.Create();
        _json.ReadInto(json, save);
        ForgetEmptyRecords(save);
        return save;
    }

    /// <summary>Repaired and safe to use; null for what is no whole save.</summary>
    public GameSaveData? TryRead(string json)
    {
        try
        {
            if (json.Length > MostCharacters || json.AsSpan().TrimStart() is not ['{', ..]) throw new FormatException("It is no save.");
            GameSaveData save = Read(json);
            SaveRepairs.Repair(save);
            return save;
        }
        catch (Exception problem)
        {
            // Half a save is also what every killed game leaves beside the whole one.
            Log.Warning($"[save] not a whole save: {problem.Message}");
            return null;
        }
    }

    /// <summary>
    /// What is absent comes back from a file as a record with default values. Whoever asks whether something exists must get a
    /// no, so whatever lacks its key is taken away again.
    /// </summary>
    static void ForgetEmptyRecords(GameSaveData save)
    {
        (ActiveRunData run, ProgressSave progress) = (save.activeRun, save.activeRun.progress);
        if (run.campaignRoute is { IsValid: false }) run.campaignRoute = null;
        if (save.local.lastEnteredCampaignRoute is { IsValid: false }) save.local.lastEnteredCampaignRoute = null;
        if (run.runContentPolicy is { schemaVersion: 0 }) run.runContentPolicy = null;
        if (progress.currentStageData is { roomSequence.Count: 0 }) progress.currentStageData = null;
        if (progress.classicRun is { selectedStages.Count: 0, chapterId: null or "" }) progress.classicRun = null;
        if (progress.pendingNormalRunCampBlessing is { itemId: < 1 }) progress.pendingNormalRunCampBlessing = null;
        if (progress.campHubBingoPlacement is { campBlessSeed: 0, campTempleBlessingConsumedThisCycle: false, resonanceBlessings.Count: 0 }) progress.campHubBingoPlacement = null;
        foreach (AchievementDefinitionEntry achievement in save.server.achievementDefinitionEntries)
            foreach (AchievementTierDefinitionEntry tier in achievement.tiers)
                if (tier.reward is { rewardKey: null or "" }) tier.reward = null;
        foreach (RoomMinimalSave room in progress.rooms)
            foreach (AltarBlessOfferSave offer in room.altarBlessOffers)
                if (offer.blessing is { itemId: < 1 }) offer.blessing = null;
    }
}
