using Audio.SFX;
using Engine;

/// <summary>
/// The window of a mode in the list of special modes: a picture, how far the player came there, and the keys for it. A
/// tap opens the mode's entry popup.
/// </summary>
public class EventModeBannerUI : Component
{
    public GameModeType mode;

    /// <summary>The list leaves out a mode that isn't enabled.</summary>
    public bool isEnabled = true;

    /// <summary>The stage that opens a mode without a table of levels.</summary>
    public int unlockRequireStage;

    public required Template view;
    public required Button button;
    public required Text titleText;

    /// <summary>
    /// How far the player came, or what opens the mode. Puzzles have nothing to show here once they are open.
    /// </summary>
    public required ModeState state;

    public SpecialDungeonRewardBoostBadgeUI? boost;

    /// <summary>Null for the challenge and for puzzles, which are free.</summary>
    public KeyTag? price;

    ModeScene Scene => field ??= ModeScene.In(Object, view);

    public bool IsEnabled => isEnabled;
    public GameModeType Mode => mode;

    public bool IsCurrentlyUnlocked() => ModeUnlocks.IsOpen(mode, unlockRequireStage);

    public virtual void Setup()
    {
        bool isOpen = IsCurrentlyUnlocked();
        state.Show(isOpen, isOpen ? Level : Condition);
        state.Object.IsOn = !isOpen || state.best is not null;
        button.isPressable = isOpen;
        bool canEnter = EventModeData.HasRemainingEntryForMode(mode);
        ShowScene(isOpen, canEnter);
        price?.Show(mode, isOpen, canEnter);
        if (isOpen && mode == GameModeType.TrialOfBlasphemer)
            WaveModeConfirmPopupUI.RefreshServerProgressAsync().Watch("reading how far the player came in the waves");
    }

    protected virtual void OnClicked()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        if (mode == GameModeType.StoneDaily)
        {
            Popups.Open<HiddenMineDungeonEnterPopupUI>();
            return;
        }
        EventModeConfirmPopupUI popup =
            mode == GameModeType.TrialOfBlasphemer
                ? Popups.Get<WaveModeConfirmPopupUI>()
                : Popups.Get<DoubleEntryConfirmPopupUI>();
        popup.ComeFrom(Object, view, titleText);
        popup.Open(mode);
    }

    protected override void Created()
    {
        boost?.mode = mode;
        button.Clicked += OnClicked;
    }

    protected override void Enabled()
    {
        WaveModeProgressCache.Changed += Setup;
        HiddenMineLocalState.OnFloorProgressChanged += Setup;
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        purse.OnGoldenKeyChanged += KeysChanged;
        purse.OnRootKeyChanged += KeysChanged;
    }

    protected override void Disabled()
    {
        WaveModeProgressCache.Changed -= Setup;
        HiddenMineLocalState.OnFloorProgressChanged -= Setup;
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        purse.OnGoldenKeyChanged -= KeysChanged;
        purse.OnRootKeyChanged -= KeysChanged;
    }

    void KeysChanged(int count) => Setup();

    void ShowScene(bool isOpen, bool canEnter)
    {
        Scene.Show(
            !isOpen ? ModeScene.Light.Night
            : canEnter ? ModeScene.Light.Day
            : ModeScene.Light.Dusk
        );
        if (mode == GameModeType.Classic)
            ShowStairs(Scene.Object.Need<ModeStairs>());
    }

    static void ShowStairs(ModeStairs stairs)
    {
        int level = EventModeData.GetUnlockedModeLevel(GameModeType.Classic);
        BestFloors floors = SaveLoadDataManager.Instance.BestFloors;
        stairs.Show(EventModeData.ClassicCheckpointFloors, floors.OfChallenge(level), floors.PaidThrough(level));
    }

    string Condition() =>
        ModeUnlocks.IsOnlyGiftMissing(mode)
            ? Game.Of<Texts>().Format("UI_AstraUnlockReq_Info", AstraLevelForStardust())
            : Game.Of<Texts>().Format("UI_UnlockCondition_Info", ModeUnlocks.StageFor(mode, unlockRequireStage));

    /// <summary>One of Astra's gifts opens the star mode.</summary>
    static int AstraLevelForStardust()
    {
        int before = AstraManager.Instance.RewardTable.rewards.FindIndex(static gift =>
            gift.rewardType == AstraRewardType.UnlockStardustTier
        );
        return (before + 1) * AstraRewardTable.RewardStepTotalLevel;
    }

    string Level()
    {
        Texts texts = Game.Of<Texts>();
        if (mode == GameModeType.TrialOfBlasphemer)
            return texts.Format(
                "modes.level",
                WaveModeProgressCache.GetMaxUnlockedLevel(WaveModeConfirmPopupUI.Chapters[0])
            );
        if (mode == GameModeType.StoneDaily)
            return $"B{HiddenMineLocalState.DisplayFloor}F";
        int level = EventModeData.GetUnlockedModeLevel(mode),
            floor = mode == GameModeType.Classic ? SaveLoadDataManager.Instance.BestFloors.OfChallenge(level) : 0;
        return floor > 0 ? texts.Format("modes.level_and_floor", level, floor) : texts.Format("modes.level", level);
    }
}
