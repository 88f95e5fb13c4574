using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// The classes that know how the game goes on, and the names by which other subjects call what stands there.
/// </summary>
public partial class GameManager
{
    // The camp.

    public CampHub Camp => field ??= new(this);
    public CampWaking Waking => field ??= new(this);
    public CampReturn Home => field ??= new(this);
    public CampBlessings CampBlessings => field ??= new(this);
    public CampArrival Arrival => field ??= new(this);

    /// <summary>
    /// Brings the hero straight into the lobby. What he had left there for a special mode is put back in any case.
    /// </summary>
    /// <param name="restoreHubPreparation">
    /// The hero must have left something there. If he hasn't, the log gets a warning.
    /// </param>
    /// <param name="suppressDailyGiftAutoOpen">Nothing opens by itself on this arrival.</param>
    /// <param name="restoreEventModePopup">The list of modes is open when the camp is seen.</param>
    public void ReturnToCamp(
        bool restoreHubPreparation,
        bool suppressDailyGiftAutoOpen,
        Action? onCampEntered = null,
        bool restoreEventModePopup = false
    ) => Home.Return(restoreHubPreparation, suppressDailyGiftAutoOpen, onCampEntered, restoreEventModePopup);

    public void RestartRun(int startFloor) => Home.BeginStay(startFloor);

    public void ProceedCampToLobby() => Camp.ProceedToLobby();

    public bool ShouldUnlockKarmaShopPortal() => Waking.OpensPortal;

    public void QueueCommerceEquipmentReturn() => Arrival.Packages.QueueReturn();

    /// <summary>
    /// The look that the room in play has instead of its stage's own look; None for the rooms of a run.
    /// </summary>
    public StageType VisualThemeOverride => GetThemeForRoom(CurrentRoom?.Type ?? RoomType.Empty);

    public StageType GetThemeForRoom(RoomType roomType) =>
        roomType == RoomType.KarmaShop && CurrentState is GameState.Camp or GameState.KarmaShop
            ? StageType.Camp
            : StageType.None;

    // First lessons.

    public LessonGateway Lessons => field ??= new(this);
    public LessonRecords LessonRecords => field ??= new(this);
    public FirstLessons FirstLessons => field ??= new(this);

    public void SkipTutorialAndStartPrison() => FirstLessons.Skip();

    // Heroes.

    internal HeroEntrance Heroes => field ??= new(this);
    HeroSwap Swap => field ??= new(this);

    public static CameraController? MainCameraFollow => CameraController.InstanceOrNone;

    // Named as the source of changes to a hero's or foe's stats, so that exactly these can be taken back.
    public static object CharacterPracticeHpOverrideSource { get; } = new();
    public static object RecommendedPowerDamageReductionSource { get; } = new();

    public Player? GetCharacterByIndex(int idx) => idx >= 0 && idx < AllPlayers.Count ? AllPlayers[idx] : null;

    /// <param name="requestedSkinIndex">-1 for the one that the player chose.</param>
    public void SpawnPlayerAt(CharacterSpawnData spawn, int requestedSkinIndex) =>
        Heroes.Spawn(spawn, requestedSkinIndex);

    public void RelocatePlayer(Player player, CharacterSpawnData spawn) => Heroes.Relocate(player, spawn);

    public void HydrateAndPlace(Player player, CharacterSpawnData spawn, bool preserveCombatVitals) =>
        Heroes.Hydrate(player, spawn, preserveCombatVitals);

    public bool TryChangePlayer(PlayerType playerType, int requestedSkinIndex) =>
        Swap.Try(playerType, requestedSkinIndex);

    public void RefreshRaisedHero(PlayerType type) => Heroes.RefreshRaised(type);

    public void RemovePlayer(Player player) => Heroes.Remove(player);

    public void DespawnAllPlayers() => Heroes.RemoveAll();

    /// <summary>Called at the beginning of a run.</summary>
    public static void ResetAllPlayersRunStartPassiveState() =>
        AllPlayers.ForEach(hero => hero.ResetRunStartPassiveState());

    /// <summary>The next hero who enters is the one that the player has chosen.</summary>
    public void SyncPlayerTypeFromSave() => currentPlayerType = SaveLoadDataManager.Instance.GetSavedPlayerType();

    // A run, from floor to floor.

    public RunEntry RunEntry => field ??= new(this);
    public RunStart RunStart => field ??= new(this);
    public StageStart Stages => field ??= new(this);
    public FloorChange Floors => field ??= new(this);
    public RoomChange Rooms => field ??= new(this);
    public SecretRooms SecretRooms => field ??= new(this);
    public FinalFloor FinalFloor => field ??= new(this);
    public RunEnd RunEnd => field ??= new(this);
    public RoomFailure RoomFailure => field ??= new(this);
    SavedRoom SavedRoom => field ??= new(this);

    /// <summary>Scales the reward of the next run. Below 1 for a stage that the player has left far behind.</summary>
    public void SetRunEntryRewardScale(float scale) => RunEntry.Scale = scale;

    public int GetRunRewardMultiplier() => Math.Max(1, SaveLoadDataManager.Instance.ActiveRun.runRewardMultiplier);

    public void StageFlow_BeginNewStage(StageType stageType) => Stages.Begin(stageType);

    public void PlayWorldMapSequence(StageType focusStage, Action? midCallback) =>
        Run(Co_WorldMapSequence(focusStage, midCallback));

    public IEnumerator Co_WorldMapSequence(StageType focusStage, Action? midCallback) =>
        StageStart.Co_ShowOnMap(focusStage, midCallback);

    public bool RefreshRecommendedPowerDamageReduction(Player? player, StageType stageType) =>
        PowerAdvantage.Refresh(player, stageType);

    public void StartSavedRoom() => SavedRoom.Enter();

    /// <summary>
    /// Takes the hero from the room in play into this one, where nothing begins before
    /// <see cref="BroadcastRoomStart"/>.
    /// </summary>
    public void EnterRoom(RoomController next) => Rooms.Enter(next);

    public void MoveToNextFloor() => Floors.Begin();

    /// <summary>Brings the hero into the room behind the golden elevator.</summary>
    public void EnterPreparedSecretRoom() => SecretRooms.EnterPrepared();

    public bool IsCurrentFloorFinalContentFloor() => FinalFloor.IsHere;

    public void TryStartFinalRoomAutoClear(RoomController clearedRoom) => FinalFloor.Won(clearedRoom);

    public bool ShouldResolveCurrentBossRoomDeathAsClear() => FinalFloor.IsBossBeaten;

    public void ResolveCurrentBossRoomDeathAsClear() => FinalFloor.FallVictorious();

    /// <summary>
    /// Whether a defeat now would be the first one since the player has learnt the camp. Then he isn't asked whether
    /// his hero rises again, and Hazel explains what has happened.
    /// </summary>
    public bool ShouldTriggerCampReturnTutorial() =>
        SaveLoadDataManager.Instance
            is { IsCampTutorialDone: true, IsDeathTutorialStarted: false, IsDeathTutorialDone: false };

    // While a boss comes or dies.

    BossCinematics Cinematics => field ??= new(this);

    /// <summary>While this is true, the clock of the boss fight stands still.</summary>
    public bool IsBossCinematicActive => Cinematics.IsComing || Cinematics.IsDying;

    public void NotifyBossIntroCinematicBegin() => Cinematics.IsComing = true;

    public void NotifyBossIntroCinematicEnd() => Cinematics.IsComing = false;

    public void NotifyBossDeathCinematicBegin() => Cinematics.IsDying = true;

    public void NotifyBossDeathCinematicEnd() => Cinematics.IsDying = false;

    public void AbortBossCinematicsForForfeit() => Cinematics.Abort();

    // These keep a run, and let it go on after a break.

    public PlayClock PlayClock => field ??= new(this);
    public InterruptedRun Interrupted => field ??= new(this);
    RunKeeper Keeper => field ??= new(this);

    public void FlushRunPlaytimeToRuntimeAndMaybeSave(bool immediate) => PlayClock.Keep(immediate);

    public static void PersistInRunSnapshotBeforeAppBackground(bool immediate) => Instance.Keeper.KeepRun(immediate);

    public void SyncLiveRunStateForCheckpoint() => Keeper.CopyHero();

    public static void SyncRuntimeVitalsFromHealth(Player player) => RunKeeper.CopyVitals(player);

    public static void OnClick_FactoryReset() => FactoryReset.Run().Watch("factory reset");

    public void ContinueFromSave() => Interrupted.GoOn();

    // A classic run that was interrupted, for the entry of its mode.
    public string? PendingContinueRunId => SaveLoadDataManager.Instance.Continues.Waiting?.activeRun.runId;

    public bool TryGetChallengeContinueInfo([NotNullWhen(true)] out ChallengeContinueInfo? info) =>
        ClassicContinue.TryDescribe(out info);

    public bool ContinueChallengeFromEventModePopup() => ClassicContinue.TryGoOn(this);

    public void AbandonClassicContinueForNewEntry() => ClassicContinue.GiveUp();

    /// <summary>Where an interrupted challenge would go on.</summary>
    public sealed class ChallengeContinueInfo
    {
        public string chapterId = "";
        public int challengeLevel;
        public int currentFloor1Based;
        public int remainingContinueCount;
    }

    // Special modes: the way in, and all ways out.

    public SpecialModeEntry ModeEntry => field ??= new(this);
    public ModeVictory Victory => field ??= new(this);
    public ModeDefeat Defeat => field ??= new(this);

    /// <summary>
    /// The one that is played, from the moment when its entry is paid until the hero is home. Null in the camp, in the
    /// campaign and in the first lessons.
    /// </summary>
    public SpecialMode? Mode =>
        Practice.IsActive ? Practice : SpecialMode.Of(SaveLoadDataManager.Instance.CurrentGameMode);

    /// <summary>Asked before the player pays.</summary>
    /// <param name="failureMessage">What the player reads if it can't start.</param>
    public bool CanStartSpecialModeFromLobby(GameModeType mode, out string failureMessage) =>
        ModeEntry.CanStart(mode, out failureMessage);

    /// <summary>Called once the entry is paid. False when the mode can't begin now; then nothing has changed.</summary>
    /// <param name="selectedLevel">Below 1 for the highest that is open.</param>
    /// <param name="consumedKeyType">
    /// The keys that the game has spent without the server; empty if there are none.
    /// </param>
    public bool TryStartSpecialModeFromLobby(
        GameModeType mode,
        int rewardMultiplier,
        int selectedLevel,
        string consumedKeyType,
        int consumedKeyAmount
    ) => ModeEntry.TryStart(mode, rewardMultiplier, selectedLevel, consumedKeyType, consumedKeyAmount);

    /// <summary>Called when the player has laid his board during a raid. False when he has laid none.</summary>
    public bool TryApplyConfirmedBorderBlockadeRaidBlessBoard() => BorderBlockadeRaidLoadout.TryLayAgain(this);

    /// <summary>Called when the goal of a special mode is reached. False when that doesn't win the mode yet.</summary>
    public bool TryHandleEventModeClear() => Victory.TryTake();

    public void HandleGoldenGhoulTimeoutFailure() => Defeat.RunOutOfTime();

    public void HandleBorderBlockadeTimeoutFailure() => Defeat.RunOutOfTime();

    /// <summary>Goes home without a result, as the hero does from the mine.</summary>
    public void RequestExitSpecialModeToCampImmediate()
    {
        if (!onTransition)
            Mode?.GoHome();
    }

    /// <summary>Leads from a finished floor of the hidden mine to the next one.</summary>
    public void RequestReloadHiddenMineFloor() => (Mode as MineMode)?.GoDown();

    /// <summary>Called before a new run of the classic challenge.</summary>
    public void ClearClassicCheckpointEarnedDisplayForNewRun() => ChallengeMode.ForgetBosses();

    // Heroes are tried in a room of their own.

    public CharacterPractice Practice => field ??= new(this);

    public bool IsCharacterPracticeActive => Practice.IsActive;

    /// <param name="skinIndex">Shown also when it isn't won; -1 for the one that the player chose.</param>
    /// <param name="pickupBanner">The summons from which the hero was looked at.</param>
    public void RequestEnterCharacterPractice(
        PlayerType playerType,
        CharacterPracticeReturnTarget returnTarget,
        DimensionBannerData? pickupBanner,
        int skinIndex
    ) => Practice.RequestEnter(playerType, returnTarget, pickupBanner, skinIndex);

    public void RequestExitCharacterPractice() => Practice.GoHome();

    public bool TryGetCharacterPracticeSkinIndex(PlayerType playerType, out int skinIndex) =>
        Practice.TryGetSkin(playerType, out skinIndex);

    // Ways through the game that only developers have.

    public StageJumps Jumps => field ??= new(this);

    public void CheatJumpToBossFloor() => Jumps.ToBoss();

    public void CheatJumpToClassicCheckpointFloor(int checkpointFloor) => Jumps.ToClassicCheckpoint(checkpointFloor);

    public void CheatClearCurrentStage() => Jumps.ClearStage();

    public void CheatJumpToCampaignStageFirstFloor(CampaignStageRoute route) => Jumps.ToCampaignStage(route);

    public void CheatJumpToStageFirstFloor(StageType stageType) => Jumps.ToStage(stageType);

    public void CheatJumpToSpecialMap(StageType stageType) => Jumps.ToSpecialMap(stageType);

    public void TransitionToKarmaShop() => Jumps.ToKarmaShop();

    // Nobody here sets these.

    /// <summary>Always begins with the first lessons.</summary>
    public bool forceTutorial;

    /// <summary>Changes nothing: <see cref="SaveLoadDataManager.CurrentStage"/> says which one is played.</summary>
    public StageType currentStageType = StageType.None;
}
