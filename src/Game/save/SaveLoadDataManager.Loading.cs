using System.Buffers;
using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text;
using Engine;
using OutGame.IAP;

/// <summary>From the file into the running game.</summary>
public partial class SaveLoadDataManager
{
    // A full save has about half a million characters. Whatever is this long is something else.
    const int MostCharacters = 32 * 1024 * 1024;

    bool _wasLaunchCounted;

    public void InitializeFromLocal()
    {
        LoadGame();
        MarkInitialized();
        foreach (Action listener in Listeners.Initialized?.GetInvocationList() ?? [])
            try { listener(); }
            catch (Exception problem) { Log.Error("[save] a listener of OnInitialized failed", problem); }
    }

    /// <summary>
    /// Reads the newest whole file, or begins with a new save. A damaged file is set aside under another name before anything
    /// can be written over it.
    /// </summary>
    public void LoadGame()
    {
        string? text = null;
        GameSaveData? read = File.Read(json =>
        {
            GameSaveData? save = ReadSave(json);
            if (save is not null) text = json;
            return save;
        });
        InvalidatePersistedActiveRunSnapshot();
        CurrentGameData = read ?? CreateDefaultGameData();
        RehearseSaving(text).Watch("rehearsing a save");
        if (File.WasDamaged)
        {
            Log.Error(read is null ? "[save] Load failed. Using default data." : "[save] Load failed. Using the save before it.");
            Run(Co_Tell(read is null ? "save.lost" : "save.damaged"));
        }
        if (read is null && !File.WasDamaged) return;

        try
        {
            LimitedPackagePopupPreferences.MigrateLegacy(Local, Today);
            Local.limitedPackageAutoPopupSuppressToday = [];
        }
        catch (Exception problem) { Log.Warning($"[save] Limited package popup preference migration skipped. {problem.Message}"); }
        PushNotificationConsent.FlushPendingIfAny();
    }

    /// <summary>The save is read before the first screen is there.</summary>
    static IEnumerator Co_Tell(string message)
    {
        yield return Wait.Until(() => PopupCanvasManager.TryGetInstance(out PopupCanvasManager? popups) && popups is { Object.IsActive: true, systemMessageUI.IsShowing: false });
        PopupCanvasManager.Instance?.ShowSystemMessage(message, waitForClick: true);
    }

    /// <summary>The first save would keep the game waiting while its code is compiled. So that is done beside it, and what was read is written to nowhere.</summary>
    async Task RehearseSaving(string? read)
    {
        var json = new ArrayBufferWriter<byte>();
        await Task.Run(() =>
        {
            foreach (Type used in (Type[])[typeof(SaveLoadDataManager), typeof(BlessSaveDataUtility), typeof(LocalSaveWriter), typeof(DiskWriter)]) Compile(used);
            _json.Write(read is null ? CreateDefaultGameData() : ReadCopy(read), json);
        });
        json.ResetWrittenCount();
        _spareTexts.Push(json);
    }

    static void Compile(Type type)
    {
        const BindingFlags Own = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;
        if (type.ContainsGenericParameters) return;
        foreach (MethodInfo method in type.GetMethods(Own))
            if (!method.ContainsGenericParameters && !method.IsAbstract) RuntimeHelpers.PrepareMethod(method.MethodHandle);
        // Lambdas and what comes after an await.
        foreach (Type part in type.GetNestedTypes(Own)) Compile(part);
    }

    /// <summary>For a save that was put in place by other means than the file.</summary>
    public void MarkInitialized()
    {
        try
        {
            ValidateAfterLoad(CurrentGameData);
            LoadSaveIntoRuntime();
        }
        finally
        {
            // Whatever went wrong, the rest of the session is saved.
            (IsAutoCommitSuppressed, IsInitialized) = (false, true);
        }
        CapturePersistedActiveRunSnapshot();
        ApplyPreferredLocaleFromLocalSave();
    }

    /// <summary>The save belongs to this account from now on.</summary>
    public void StampLocalOwnerUid(string? uid, bool writeToDisk)
    {
        if (string.IsNullOrEmpty(uid) || Local.lastKnownFirebaseUid == uid) return;
        Local.lastKnownFirebaseUid = uid;
        if (writeToDisk) SaveGame();
    }

    public void IncrementLaunchCountOncePerProcess()
    {
        if (_wasLaunchCounted) return;
        _wasLaunchCounted = true;
        Local.launchCountToday = Local.lastLaunchCounterResetDate == Today ? Local.launchCountToday + 1 : 1;
        Local.lastLaunchCounterResetDate = Today;
        Local.launchCountTotal++;
        SaveNowIfAllowed();
    }

    /// <summary>The player's own date.</summary>
    string Today => Clock.GetLocalNow().ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    GameSaveData? ReadSave(string json)
    {
        try
        {
            if (json.Length > MostCharacters || json.AsSpan().TrimStart() is not ['{', ..]) throw new FormatException("It is no save.");
            GameSaveData save = ReadCopy(json);
            ValidateAfterLoad(save);
            return save;
        }
        catch (Exception problem)
        {
            // Half a save is also what every killed game leaves beside the whole one.
            Log.Warning($"[save] not a whole save: {problem.Message}");
            return null;
        }
    }

    /// <summary>What the text doesn't name keeps the value of a new save.</summary>
    GameSaveData ReadCopy(string json) => ReadCopy(Encoding.UTF8.GetBytes(json));

    GameSaveData ReadCopy(ReadOnlySpan<byte> json)
    {
        GameSaveData save = CreateDefaultGameData();
        _json.ReadInto(json, save);
        ForgetEmptyRecords(save);
        return save;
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
