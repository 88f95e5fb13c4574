using Engine;

/// <summary>Leads out of the camp into a special mode, once its entry was paid.</summary>
public sealed class SpecialModeEntry(GameManager game)
{
    const float HoldSeconds = 1;

    /// <summary>How many times the next run pays its reward. The run takes it over.</summary>
    public int PendingMultiplier { get; private set; } = 1;

    /// <inheritdoc cref="GameManager.CanStartSpecialModeFromLobby"/>
    public bool CanStart(GameModeType type, out string failure)
    {
        string? why =
            SpecialMode.Of(type) is null ? "event_mode_start_failed"
            : game.onTransition ? "event_mode_transition_busy"
            : !StageManager.Instance.IsInCampMode ? "event_mode_camp_only"
            // It would be lost, and he hasn't been asked yet: the question waits until his screens are closed.
            : SaveLoadDataManager.Instance.Continues.IsNormalWaiting ? "continue.title"
            : null;
        failure = why is null ? "" : Game.Of<Texts>().Get(why);
        return why is null;
    }

    /// <inheritdoc cref="GameManager.TryStartSpecialModeFromLobby"/>
    public bool TryStart(
        GameModeType type,
        int rewardMultiplier,
        int selectedLevel,
        string consumedKeyType,
        int consumedKeyAmount
    )
    {
        if (!CanStart(type, out _) || SpecialMode.Of(type) is not { } chosen)
            return false;
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        StageManager stages = StageManager.Instance;
        PendingMultiplier = Math.Max(1, rewardMultiplier);
        KeepForRefund(progress, type, chosen.LevelFrom(selectedLevel), consumedKeyType, Math.Max(0, consumedKeyAmount));
        stages.SetSelectedGameMode(type, saveImmediately: true);
        // If it can't be built, the hero arrives in the camp, where no mode is played.
        game.RunStart.Leave(
            () => game.RunStart.Begin(Prepare),
            HoldSeconds,
            () => game.Mode?.Arrive(),
            game.Mode?.OnMap()
        );
        return true;
    }

    /// <summary>Makes room for the mode that the save names. <see cref="RunStart.Begin"/> does the rest.</summary>
    internal void Prepare()
    {
        // The hero goes too: he is made anew, without the blessings that wait for him in the camp.
        game.Rooms.LeaveStage();
        StageManager.Instance.Clear();
        game.Mode?.Prepare();
        SaveLoadDataManager.Instance.Identity.PrepareSpecial(PendingMultiplier);
        PendingMultiplier = 1;
    }

    /// <summary>Notes the keys that come back when the run is lost, unless the server gives them back.</summary>
    static void KeepForRefund(ProgressSave progress, GameModeType mode, int level, string key, int amount)
    {
        progress.pendingEventRefundMode = mode;
        progress.selectedEventModeLevel = level;
        progress.pendingEventRefundKeyType = key;
        progress.pendingEventRefundKeyAmount = amount;
        if (string.IsNullOrWhiteSpace(key) || amount < 1)
            progress.pendingEventRefundAttemptId = "";
        else if (string.IsNullOrWhiteSpace(progress.pendingEventRefundAttemptId))
            progress.pendingEventRefundAttemptId = $"eventRefund:{Guid.NewGuid():N}";
    }
}
