using System.Runtime.CompilerServices;
using Engine;

/// <summary>The way of a run: from floor to floor, to its clear or its defeat. So far each of these only says that it was asked.</summary>
public partial class GameManager
{
    /// <summary>Bought at the entry; 1 for none.</summary>
    public int PendingRewardMultiplier { get; private set; } = 1;
    public bool IsCharacterPracticeActive { get; set; }

    public int GetRunRewardMultiplier() => Math.Max(1, SaveLoadDataManager.Instance?.ActiveRun.runRewardMultiplier ?? 1);

    public bool TryGetCharacterPracticeSkinIndex(PlayerType type, out int skinIndex)
    {
        skinIndex = 0;
        return false;
    }

    public StageStart Stages => field ??= new(this);
    public FloorChange Floors => field ??= new(this);
    SavedRoom SavedRoom => field ??= new(this);

    public void StageFlow_BeginNewStage(StageType stageType) => Stages.Begin(stageType);
    public void MoveToNextFloor() => Floors.Begin();
    public void StartSavedRoom() => SavedRoom.Enter();
    public bool RefreshRecommendedPowerDamageReduction(Player? player, StageType stageType) => PowerAdvantage.Refresh(player, stageType);

    public bool IsAbortingRun { get; private set; }
    public void AbortRun(int floor, int next, Room? failed, string reason) => Log.Error(reason);
    public void ProceedCampToLobby() => NotYet();
    public void ContinueFromSave() => NotYet();
    public void OnStageClear() => NotYet();
    public void HandlePlayerDefeat(Player player) => NotYet();
    public void RequestExitCharacterPractice() => NotYet();
    public void RequestExitSpecialModeToCampImmediate() => NotYet();
    public void ReturnToCamp(bool restoreHubPreparation, bool suppressDailyGift) => NotYet();

    public SecretRooms SecretRooms => field ??= new(this);

    /// <summary>The one behind the golden elevator.</summary>
    public void EnterPreparedSecretRoom() => SecretRooms.EnterPrepared();

    public bool IsCurrentFloorFinalContentFloor() => false;
    public void TryStartFinalRoomAutoClear(RoomController clearedRoom) { }
    public bool ShouldResolveCurrentBossRoomDeathAsClear() => false;
    public void ResolveCurrentBossRoomDeathAsClear() { }
    public bool ShouldTriggerCampReturnTutorial() => false;

    /// <summary>Where an interrupted challenge would go on.</summary>
    public sealed class ChallengeContinueInfo
    {
        public string chapterId = "";
        public int challengeLevel;
        public int currentFloor1Based;
        public int remainingContinueCount;
    }

    static void NotYet([CallerMemberName] string asked = "") => Log.Warning($"[run] {asked} was asked, but there is no run yet");
}
