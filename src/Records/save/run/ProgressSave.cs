/// <summary>Where the run or the camp stands: stage, floor and rooms.</summary>
public sealed class ProgressSave
{
    public GameModeType gameMode;
    public StageType currentStage;
    public int currentStageIndex;
    public int currentFloorInStage;

    /// <summary>The stage chosen for the next normal run; -1 for none.</summary>
    public int selectedNormalStageIndex = -1;
    public StageData? currentStageData;
    public List<int> completedStageIndices = [];
    public List<RoomMinimalSave> rooms = [];
    public int selectedEventModeLevel;
    public string selectedWaveModeChapterId = "";

    // An entry that was paid for, until its run has really begun.
    public GameModeType pendingEventRefundMode;
    public string pendingEventRefundKeyType = "";
    public int pendingEventRefundKeyAmount;
    public string pendingEventRefundAttemptId = "";
    public string currentEventAttemptId = "";

    public bool inSecretRoom;
    public RoomType secretRoomType;
    public int secretRoomVisitId;
    public RoomType preparedSecretRoomType;
    public int preparedSecretRoomEncounterId;
    public LinearStageState? linearStageState;
    public ClassicRunState? classicRun;

    public int campBlessSeed;
    public bool campTempleBlessingConsumedThisCycle;
    public int campRunStartBlessSeed;
    public bool[] campRunStartCursedSlots4x4 = new bool[BoardSize.LargeSlots];
    public bool[] campRunStartCursedSlots3x3 = new bool[BoardSize.SmallSlots];
    public int campRunStartBingoSize = BoardSize.Small;
    public BlessSaveData? pendingNormalRunCampBlessing;

    /// <summary>The size of the board that the blessing above was taken for; 0 for none.</summary>
    public int pendingNormalRunCampBlessingBoardSize;
    public List<BlessSaveData> pendingNormalRunCampBlessingQueue = [];
    public bool campCurseRevealShownThisCycle;
    public bool campReturnedFromDungeonThisRun;
    public List<int> pendingCampPriorityBlessItemIds = [];

    /// <summary>The blessings among those above that were paid for, the last one last.</summary>
    public List<int> paidCampPriorityBlessItemIds = [];

    /// <summary>The last of them that the temple has given in this stay in the camp; 0 for none.</summary>
    public int givenCampPriorityBlessItemId;
    public List<int> pendingCampBossBlessingUnlockNotificationItemIds = [];
    public CampHubBingoPlacementSave? campHubBingoPlacement;
}
