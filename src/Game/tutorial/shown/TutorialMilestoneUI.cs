using System.Collections;
using Engine;

/// <summary>
/// Knows the player's next goal and announces it in large letters, below the upper edge or beside the room in a wide
/// window. The letters disappear after a moment, but the HUD keeps the goal in a small line. Usually the goal is to
/// clear the stage. One that was set by <see cref="Show(string)"/> or <see cref="Keep"/> counts instead until it is
/// dropped, at the latest in the next room.
/// </summary>
public sealed class TutorialMilestoneUI : Component
{
    const float FadeDuration = 0.5f,
        PopupDisplaySeconds = 2,
        DropSeconds = 0.2f,
        DropUnits = 60,
        LowerUnits = 1400,
        AboveThumb = 16;

    static readonly IReadOnlyList<TutorialMilestoneType> _ofAltar =
    [
        TutorialMilestoneType.GoToAlter,
        TutorialMilestoneType.InteractAltar,
        TutorialMilestoneType.GetBless,
    ];

    public required Group canvasGroup;
    public required Text messageText;
    public required Box baseRect;

    /// <summary>The goal that counts instead of the one of the stage, by the key of its text.</summary>
    string? _override;

    /// <summary>The goal in the large letters, by the key of its text.</summary>
    string? _announced;
    Routine? _display;
    Listening _listening = null!; // Set when it is created.

    static bool IsAtHome => FixedCanvasManager.InstanceOrNone is { panels.IsCampShown: true };

    /// <summary>
    /// True while the goal drops into its place, or hangs lower to make room for the offer of an altar.
    /// </summary>
    public bool IsBesideItsPlace => MathF.Abs(baseRect.Shift.Y) > 1;

    public void Show(TutorialMilestoneType type)
    {
        // In a wide window the goal stands beside the room.
        bool isLow = type == TutorialMilestoneType.InteractAltar && !WhenWide.IsWide(Game.Screens);
        Show(GetKeyByType(type), isLow ? LowerUnits : 0);
    }

    public void Show(string messageKey) => Show(messageKey, lowered: 0);

    /// <summary>
    /// Sets a goal without announcing it. Another one that is still announced goes, or both would lie on each other.
    /// </summary>
    public void Keep(string messageKey)
    {
        _override = messageKey;
        if (IsActive && _announced != messageKey)
        {
            _display?.Stop();
            canvasGroup.alpha = 0;
            Object.IsOn = false;
        }
        FixedCanvasManager.InstanceOrNone?.ShowTutorialMilestoneDescriptionKey(messageKey);
    }

    /// <summary>
    /// Hides the large letters. They fade unless they were switched off before, as this game does. The goal itself
    /// stays.
    /// </summary>
    public void Hide()
    {
        _display?.Stop();
        if (IsActive)
            _display = Run(canvasGroup.Co_Fade(canvasGroup.alpha, 0, FadeDuration));
        else
            canvasGroup.alpha = 0;
    }

    /// <summary>Call it when the hero has come to the altar: the goal then says what to do there.</summary>
    public void ReachAltar()
    {
        if (_override == GetKeyByType(TutorialMilestoneType.GoToAlter))
            Keep(GetKeyByType(TutorialMilestoneType.InteractAltar));
    }

    /// <summary>Drops a goal that leads to an altar, once the player has its blessing.</summary>
    public void ForgetAltar()
    {
        if (_ofAltar.Any(type => GetKeyByType(type) == _override))
            Forget();
    }

    /// <summary>Drops a goal that was reached, and empties its line.</summary>
    public void Forget()
    {
        ClearTutorialMilestoneOverride();
        FixedCanvasManager.InstanceOrNone?.ShowTutorialMilestoneDescriptionKey("");
    }

    /// <summary>Drops the goal that a lesson has set, so that the one of the stage counts again.</summary>
    public void Resume()
    {
        ClearTutorialMilestoneOverride();
        RefreshAutoMilestone();
    }

    /// <summary>Shows the goal of the stage, unless a lesson speaks or has set a goal.</summary>
    public void RefreshAutoMilestone()
    {
        if (
            _override is not null
            || TutorialManager.Instance.IsRunningSequence
            || TutorialManager.Instance.IsTutorialActive
        )
            return;
        FixedCanvasManager.InstanceOrNone?.ShowMilestoneDescriptionKey(StageTask.Key);
    }

    public string GetCurrentStageClearQuestKey() =>
        _override ?? (TutorialManager.Instance.IsRunningSequence ? "" : StageTask.Key);

    public void ClearTutorialMilestoneOverride() => _override = null;

    public static string GetKeyByType(TutorialMilestoneType type) =>
        type switch
        {
            TutorialMilestoneType.JustMove => "Tutorial_1_Dialogue_4",
            TutorialMilestoneType.BreakObstacle => "Tutorial_1_Dialogue_8",
            TutorialMilestoneType.KillEnemy => "Tutorial_1_Dialogue_11",
            TutorialMilestoneType.GoToNextFloor => "Tutorial_1_Dialogue_21",
            TutorialMilestoneType.FindExit => "Tutorial_Floor2_Dialogue_4",
            TutorialMilestoneType.GoToAlter => "Tutorial_2_Dialogue_2",
            TutorialMilestoneType.InteractAltar => "Tutorial_AlterCheck_Dialogue_3",
            TutorialMilestoneType.GetBless => "Tutorial_2_Dialogue_4",
            TutorialMilestoneType.InteractBonfire => "Tutorial_6_Dialogue_2",
            TutorialMilestoneType.PlayGame => "Tutorial_6_Dialogue_5",
            TutorialMilestoneType.UsePickaxe => "Milestone_UsePickaxe",
            TutorialMilestoneType.SkillActive => "Tutorial_Skill_Dialogue_1",
            TutorialMilestoneType.PrisonClear => "Quest_Prison_Title_1",
            TutorialMilestoneType.SewerClear => "Quest_Sewer_Title_1",
            TutorialMilestoneType.KitchenClear => "Quest_Kitchen_Title_1",
            TutorialMilestoneType.LibraryClear => "Quest_Library_Title_1",
            TutorialMilestoneType.TrainingClear => "Quest_TrainingGround_Title_1",
            TutorialMilestoneType.HarborClear => "Quest_Harbor_Title_1",
            TutorialMilestoneType.ClockTowerClear => "Quest_ClockTower_Title_1",
            TutorialMilestoneType.GardenClear => "Quest_Garden_Title_1",
            TutorialMilestoneType.CethedralClear => "Quest_Cathedral_Title_1",
            TutorialMilestoneType.GateClear => "Quest_Gate_Title_1",
            TutorialMilestoneType.TalkHazel => "Quest_GameOver_Title",
            TutorialMilestoneType.KarmaShopExit => "Quest_KarmaEnd_Title",
            _ => "",
        };

    protected override void Created()
    {
        canvasGroup.alpha = 0;
        _listening = new(this);
    }

    /// <summary>
    /// Hides the large letters in the camp, where the buttons of the HUD leave no room for them, and while the settings
    /// or the karma cards are open.
    /// </summary>
    protected override void Update()
    {
        if (!IsAtHome && UIManager.Instance.CurrentOpenPopup is not (KarmaSelectUI or SettingsPopupUI))
            return;
        canvasGroup.alpha = 0;
        Object.IsOn = false;
    }

    protected override void Destroyed() => _listening.Dispose();

    void Show(string messageKey, float lowered)
    {
        if (messageKey.Length == 0)
            return;
        // The text about the gate names what a run costs.
        messageText.Show(messageKey, RunEntry.Price);
        _announced = messageKey;
        _display?.Stop();
        _display = Run(Co_Display(lowered));
        Keep(messageKey);
    }

    IEnumerator Co_Display(float lowered)
    {
        InfoBanners banners = PopupCanvasManager.Instance.banners;
        if (banners.LieOverGoal)
        {
            canvasGroup.alpha = 0;
            yield return Wait.While(() => banners.LieOverGoal);
        }
        // Players who touch the screen mustn't cover the goal with their thumb.
        if (CameraController.Instance.Thumb is { } thumb)
            lowered = Math.Min(lowered, baseRect.AreaOnCanvas.Least.Y - baseRect.Shift.Y - thumb.Most.Y - AboveThumb);
        Game.Tweens.Run(this, DropSeconds, part => baseRect.Shift = new(0, DropUnits * (1 - part) - lowered))
            .With(Ease.OutBack)
            .InRealTime();
        yield return canvasGroup.Co_Fade(canvasGroup.alpha, 1, FadeDuration);
        yield return Wait.RealSeconds(PopupDisplaySeconds);
        yield return canvasGroup.Co_Fade(1, 0, FadeDuration);
        Object.IsOn = false;
    }

    /// <summary>Listens also while the goal is hidden.</summary>
    sealed class Listening : IDisposable
    {
        readonly TutorialMilestoneUI _goal;
        readonly EventManager _events = EventManager.Instance;
        readonly TutorialManager _lessons = TutorialManager.Instance;

        public Listening(TutorialMilestoneUI goal)
        {
            _goal = goal;
            _events.OnRoomEnter += Entered;
            _lessons.OnTutorialStepCompleted += Completed;
        }

        public void Dispose()
        {
            _events.OnRoomEnter -= Entered;
            _lessons.OnTutorialStepCompleted -= Completed;
        }

        /// <summary>Drops the goal of the room before.</summary>
        void Entered(Room room)
        {
            _goal.Forget();
            _goal.RefreshAutoMilestone();
        }

        void Completed(TutorialStepType step)
        {
            _goal.RefreshAutoMilestone();
            if (HomecomingLessons.IsTour(step))
                CampGoals.Resume();
        }
    }
}
