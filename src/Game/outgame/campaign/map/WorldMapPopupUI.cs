using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// The world as a road of little worlds. The hero stands where he goes next, what comes later lies in the mist. It lies
/// on the canvas of the covers and is no popup of the stack.
/// </summary>
public sealed class WorldMapPopupUI : Component
{
    const float FadeSeconds = 0.2f,
        StonesSeconds = 0.6f,
        MistSeconds = 0.5f,
        PauseSeconds = 0.4f,
        HopHeight = 46;
    const int Hops = 5;

    public Group? canvasGroup;

    /// <summary>Holds the places, and is moved so that the chosen one lies in the middle.</summary>
    public required Box pivotTransform;

    /// <summary>Shown once a touch may close the map.</summary>
    public required Box touchToClosePanel;
    public required Text stageNameText;
    public required Box hero;
    public required Template place;

    /// <summary>The last place of the chapter, over its name.</summary>
    public required Image goal;

    /// <summary>The road from the camp on.</summary>
    public required StageType[] stages;

    /// <summary>The last places of the chapters.</summary>
    public required StageType[] goals;

    /// <summary>From a place to the next one, which lies on the other side of the road.</summary>
    public Vector2 step = new(234, 244);

    /// <summary>Where the chosen place lies, from the middle of the picture.</summary>
    public float height = -150;
    public float interactionDelay = 2,
        campaignFocusDuration = 0.35f;

    readonly List<StageMapObj> _places = [];
    Routine? _opening,
        _settling;
    int? _focused;
    bool _isClosing;

    /// <summary>
    /// A touch closes it only after a while, so that nobody misses it by a tap that was meant for something else.
    /// </summary>
    public void Open()
    {
        Object.Place = int.MaxValue;
        Object.IsOn = true;
        touchToClosePanel.Object.IsOn = _isClosing = false;
        _opening?.Stop();
        _opening = Run(Co_WaitForTouch());
        if (canvasGroup is not { } group)
            return;
        Game.Tweens.Kill(group);
        group.alpha = 0;
        group.letsThrough = false;
        group.isLocked = false;
        Game.Tweens.ValueTo(group, () => group.alpha, alpha => group.alpha = alpha, 1, FadeSeconds).InRealTime();
    }

    public void Close()
    {
        if (!Object.IsActive || _isClosing)
            return;
        _isClosing = true;
        touchToClosePanel.Object.IsOn = false;
        _opening?.Stop();
        if (canvasGroup is not { } group)
        {
            Object.IsOn = false;
            return;
        }
        Game.Tweens.Kill(group);
        Game.Tweens.ValueTo(group, () => group.alpha, alpha => group.alpha = alpha, 0, FadeSeconds)
            .InRealTime()
            .OnCompleted(() => Object.IsOn = false);
    }

    /// <summary>The hero stands there at once. Who has never been there walks there from the place before.</summary>
    public void FocusStage(StageType stage)
    {
        if (Find(stage) is not { } target)
        {
            ShowTitle(stage);
            return;
        }
        bool isNew =
            target > 1
            && SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.Normal
            && DungeonEntryUiDataProvider.GetHighestSurviveFloorForStage(stage) == 0;
        Focus(isNew ? target - 1 : target, animate: false);
        ShowTitle(stage);
        if (isNew)
            Run(Co_GoOn(target));
    }

    /// <summary>False when the road doesn't lead there; then nothing has changed.</summary>
    public bool FocusCampaignStage(StageType stage, bool animate)
    {
        if (Find(stage) is not { } target)
            return false;
        ShowTitle(stage);
        Focus(target, animate && _focused is not null);
        return true;
    }

    protected override void Created()
    {
        canvasGroup ??= Object.Get<Group>();
        if (touchToClosePanel.Object.GetInChildren<Button>(alsoInactive: true) is { } touch)
            touch.Clicked += Close;
        // Those in front cover those behind them.
        for (int i = stages.Length - 1; i >= 0; i--)
        {
            TemplateCopy copy = place.Make();
            copy.Object.SetParent(pivotTransform.Object, stages.Length - 1 - i);
            copy.Object.Need<Box>().at = new(Spot.Center.Anchor, PlaceOf(i));
            StageMapObj made = copy.Object.Need<StageMapObj>();
            made.Begin(stages[i], isLeft: i % 2 == 0);
            _places.Insert(0, made);
        }
        Focus(0, animate: false);
        ShowTitle(stages[0]);
        _focused = null;
    }

    /// <summary>Hidden while somebody chose a place, it comes back with that one in the middle.</summary>
    protected override void Enabled()
    {
        Game.Of<Input>().KeyPressed += GoOn;
        if (_focused is not null)
            Settle();
    }

    protected override void Disabled()
    {
        Game.Of<Input>().KeyPressed -= GoOn;
        Game.Tweens.Kill(this);
    }

    /// <summary>Whoever plays with keys needn't reach for the mouse.</summary>
    void GoOn(Key key)
    {
        if (touchToClosePanel.Object.IsOn && key is not (Key.Touch or Key.MouseLeft))
            Close();
    }

    int? Find(StageType stage) => Array.IndexOf(stages, stage) is >= 0 and var found ? found : null;

    Vector2 PlaceOf(int index) => new(index % 2 == 0 ? -step.X : step.X, step.Y * index);

    void ShowTitle(StageType stage) =>
        stageNameText.WriteBy(() =>
            SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.Normal
                ? DungeonEntryUiDataProvider.GetLocalizedChapterTitleLine(
                    stage,
                    DungeonEntryUiDataProvider.GetDisplayStageOrder(stage),
                    DungeonEntryUiDataProvider.GetDisplayRepeatCycleRoman(stage)
                )
                : DungeonEntryUiDataProvider.GetLocalizedStageName(stage)
        );

    void Focus(int target, bool animate)
    {
        _focused = target;
        for (int i = 0; i < _places.Count; i++)
            _places[i].Show(i - target);
        goal.picture = _places
            .Find(one => goals.Contains(one.type) && _places.IndexOf(one) >= target)
            ?.stageImage.picture;
        Stand(target);
        Center(target, animate);
        if (IsActive)
            Settle();
    }

    void Stand(int target)
    {
        Game.Tweens.Kill(hero);
        hero.Shift = PlaceOf(target);
        ShowHero();
    }

    void ShowHero()
    {
        hero.Object.GetInChildren<WorldMapCharacterImageSet>(alsoInactive: true)
            ?.Apply(GameManager.Instance.currentPlayerType);
    }

    void Center(int target, bool animate)
    {
        Game.Tweens.Kill(this);
        Vector2 from = pivotTransform.Shift,
            to = new(0, height - PlaceOf(target).Y);
        if (animate && campaignFocusDuration > 0)
            Game.Tweens.Run(this, campaignFocusDuration, part => pivotTransform.Shift = Vector2.Lerp(from, to, part))
                .With(Ease.InOutQuad)
                .InRealTime();
        else
            pivotTransform.Shift = to;
    }

    /// <summary>What was switched on just now has its figure a picture later.</summary>
    void Settle()
    {
        _settling?.Stop();
        _settling = Run(Co_Settle());

        IEnumerator Co_Settle()
        {
            yield return null;
            ShowHero();
        }
    }

    IEnumerator Co_WaitForTouch()
    {
        yield return Wait.RealSeconds(interactionDelay);
        touchToClosePanel.Object.IsOn = true;
    }

    /// <summary>The stones light up from below, he hops over them, and the mist parts before him.</summary>
    IEnumerator Co_GoOn(int target)
    {
        StageMapObj before = _places[target - 1],
            next = _places[target];
        yield return Wait.RealSeconds(PauseSeconds);
        Vector2 from = PlaceOf(target - 1),
            to = PlaceOf(target);
        yield return Game
            .Tweens.Run(hero, StonesSeconds, part =>
            {
                before.Lit = part;
                hero.Shift =
                    Vector2.Lerp(from, to, part)
                    + new Vector2(0, HopHeight * MathF.Abs(MathF.Sin(MathF.PI * Hops * part)));
            })
            .With(Ease.Linear)
            .InRealTime();
        yield return Game.Tweens.Run(next, MistSeconds, part => next.Mist = 1 - part).InRealTime();
        Focus(target, animate: true);
    }
}
