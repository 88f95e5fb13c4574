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

    public void MoveToNextFloor() => NotYet();
    public void StartSavedRoom() => NotYet();
    public void ContinueFromSave() => NotYet();
    public void OnStageClear() => NotYet();
    public void HandlePlayerDefeat(Player player) => NotYet();
    public void RequestExitCharacterPractice() => NotYet();
    public void RequestExitSpecialModeToCampImmediate() => NotYet();
    public void ReturnToCamp(bool restoreHubPreparation, bool suppressDailyGift) => NotYet();

    /// <summary>The one behind the golden elevator. As long as there is none, the hero steps out again.</summary>
    public void EnterPreparedSecretRoom()
    {
        const float FadeSeconds = 0.3f;
        NotYet();
        ActivePlayer?.FadeIn(FadeSeconds);
    }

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
