using System.Collections;
using System.Diagnostics.CodeAnalysis;
using OutGame.Backend;

/// <summary>The way of a run: into its stage, from floor to floor, to its clear or its defeat.</summary>
public partial class GameManager
{
    public StageStart Stages => field ??= new(this);
    public FloorChange Floors => field ??= new(this);
    public FinalFloor FinalFloor => field ??= new(this);
    public RunEntry RunEntry => field ??= new(this);
    public RunEnd RunEnd => field ??= new(this);
    public InterruptedRun Interrupted => field ??= new(this);
    SavedRoom SavedRoom => field ??= new(this);
    public RoomFailure RoomFailure => field ??= new(this);

    /// <summary>
    /// Whether the server is asked about each floor. Once it has told the account's channel, it hears of a run in one
    /// report, unless that may have ended elsewhere.
    /// </summary>
    public bool IsRunConfirmedByServer =>
        CurrentState == GameState.InRun
        && (!BackendFeatureFlags.UseRemoteCheckpointLifecycleOnly || SaveLoadDataManager.Instance.Copies.IsRunInDoubt)
        && RunReports.IsServerThere
        && SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.Normal
        && SaveLoadDataManager.Instance.CurrentStage is not StageType.Tutorial
        && SaveLoadDataManager.Instance.ActiveRun.runId.Length > 0;

    public void PlayWorldMapSequence(StageType focusStage, Action? midCallback) =>
        Run(Co_WorldMapSequence(focusStage, midCallback));

    /// <summary>Shows on the world map where the way leads, until the player goes on.</summary>
    public IEnumerator Co_WorldMapSequence(StageType focusStage, Action? midCallback)
    {
        if (TransitionCanvasManager.Instance.worldMapUI is not { } map)
            yield return null;
        else
        {
            map.Open();
            if (
                SaveLoadDataManager.Instance.CurrentGameMode != GameModeType.Classic
                || !map.FocusCampaignStage(focusStage, animate: true)
            )
                map.FocusStage(focusStage);
            while (map is { IsAlive: true, Object.IsActive: true })
                yield return null;
        }
        midCallback?.Invoke();
    }

    public void StageFlow_BeginNewStage(StageType stageType) => Stages.Begin(stageType);

    public void MoveToNextFloor() => Floors.Begin();

    public void StartSavedRoom() => SavedRoom.Enter();

    public bool RefreshRecommendedPowerDamageReduction(Player? player, StageType stageType) =>
        PowerAdvantage.Refresh(player, stageType);

    public bool IsCurrentFloorFinalContentFloor() => FinalFloor.IsHere;

    public void TryStartFinalRoomAutoClear(RoomController clearedRoom) => FinalFloor.Won(clearedRoom);

    public bool ShouldResolveCurrentBossRoomDeathAsClear() => FinalFloor.IsBossBeaten;

    public void ResolveCurrentBossRoomDeathAsClear() => FinalFloor.FallVictorious();

    /// <summary>The last floor of the stage is done. Whoever listens takes it from there.</summary>
    public event Action? StageCleared;

    /// <summary>Of the next run that leaves the camp: below 1 for a stage that is long behind the player.</summary>
    public void SetRunEntryRewardScale(float scale) => RunEntry.Scale = scale;

    public int GetRunRewardMultiplier() => Math.Max(1, SaveLoadDataManager.Instance.ActiveRun.runRewardMultiplier);

    public void OnStageClear()
    {
        if (onTransition)
            return;
        if (StageCleared is { } listeners)
            listeners();
        else if (CurrentState == GameState.Camp)
            RunEntry.Leave();
        else if (CurrentState == GameState.Tutorial)
            Lessons.Leave();
        else
            RunEnd.Win();
    }

    /// <summary>Wins the run where it stands.</summary>
    public void GameClear()
    {
        if (CurrentState == GameState.InRun)
            RunEnd.Win();
    }

    public void ContinueFromSave() => Interrupted.GoOn();

    // A classic run that was interrupted, for the entry of its mode.
    public string? PendingContinueRunId => SaveLoadDataManager.Instance.Continues.Waiting?.activeRun.runId;

    public bool TryGetChallengeContinueInfo([NotNullWhen(true)] out ChallengeContinueInfo? info) =>
        ClassicContinue.TryDescribe(out info);

    public bool ContinueChallengeFromEventModePopup() => new ClassicContinue(this).TryGoOn();

    public void AbandonClassicContinueForNewEntry() => ClassicContinue.GiveUp();

    /// <summary>In a raid the next hero of the party may take his place.</summary>
    public void HandlePlayerDefeat(Player player)
    {
        if (!BorderBlockadePartyRuntime.TryHandlePlayerDefeat(this))
            RunEnd.Lose();
    }

    public void GiveUpFromSettingsToKarmaShop()
    {
        if (IsCharacterPracticeActive)
            RequestExitCharacterPractice();
        else if (CurrentState == GameState.Tutorial)
            SkipTutorialAndStartPrison();
        else
            RunEnd.GiveUp();
    }

    public SecretRooms SecretRooms => field ??= new(this);

    /// <summary>The one behind the golden elevator.</summary>
    public void EnterPreparedSecretRoom() => SecretRooms.EnterPrepared();

    /// <summary>
    /// The first defeat after the camp was learnt: nobody offers to rise again, and Hazel explains it.
    /// </summary>
    public bool ShouldTriggerCampReturnTutorial() =>
        SaveLoadDataManager.Instance.IsCampTutorialDone
        && !SaveLoadDataManager.Instance.IsDeathTutorialStarted
        && !SaveLoadDataManager.Instance.IsDeathTutorialDone;

    /// <summary>Where an interrupted challenge would go on.</summary>
    public sealed class ChallengeContinueInfo
    {
        public string chapterId = "";
        public int challengeLevel;
        public int currentFloor1Based;
        public int remainingContinueCount;
    }
}
