using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// The world as a road from place to place. The hero stands at the place where he goes next, and later ones lie in the
/// mist. The map is shown on the way into a stage. It lies on the canvas of the covers and isn't part of the stack of
/// popups.
/// </summary>
public sealed class WorldMapPopupUI : Component
{
    const float FadeSeconds = 0.2f,
        StonesSeconds = 0.6f,
        MistSeconds = 0.5f,
        PauseSeconds = 0.4f,
        HopHeight = 46;
    const int Hops = 5;

    /// <summary>Holds the places, and is moved so that the chosen one lies in the middle.</summary>
    public required Box pivotTransform;

    /// <summary>Shown once a touch may close the map.</summary>
    public required Box touchToClosePanel;
    public required Text stageNameText;
    public required Box hero;
    public required WorldMapCharacterImageSet heroLook;
    public required Template place;

    /// <summary>The picture of the chapter's last place, above the title.</summary>
    public required Image goal;

    /// <summary>The road from the camp on.</summary>
    public required StageType[] stages;

    /// <summary>The last places of the chapters.</summary>
    public required StageType[] goals;

    /// <summary>
    /// How far places lie to the left and right of the middle, in turn, and how far each lies above the one before.
    /// </summary>
    public Vector2 step = new(234, 244);

    /// <summary>How far the chosen place lies above the middle of the picture.</summary>
    public float height = -150;
    public float interactionDelay = 2,
        campaignFocusDuration = 0.35f;

    readonly List<StageMapObj> _places = [];
    Routine? _opening,
        _settling;

    /// <summary>The place that was chosen last; null until a caller has chosen one.</summary>
    int? _focused;
    bool _isClosing;

    public Group canvasGroup => field ??= Object.Need<Group>();

    /// <summary>
    /// A touch closes the map only after a while, so that one meant for the game before doesn't close it at once.
    /// </summary>
    public void Open()
    {
        Object.Place = int.MaxValue;
        Object.IsOn = true;
        touchToClosePanel.Object.IsOn = _isClosing = false;
        _opening?.Stop();
        _opening = Run(Co_WaitForTouch());
        canvasGroup.alpha = 0;
        canvasGroup.letsThrough = false;
        canvasGroup.isLocked = false;
        Fade(1);
    }

    public void Close()
    {
        if (!Object.IsActive || _isClosing)
            return;
        _isClosing = true;
        touchToClosePanel.Object.IsOn = false;
        _opening?.Stop();
        Fade(0).OnCompleted(() => Object.IsOn = false);
    }

    /// <summary>
    /// Shows the hero at the place. If he has never been there, he first stands at the one before and walks over. Of a
    /// place to which the road doesn't lead, only the name is shown.
    /// </summary>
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
            && CampaignStage.OfRun.BestFloor == 0;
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

    /// <summary>Puts the hero at the place, while the map stays where it is. False without such a place.</summary>
    public bool RefreshCampaignCharacter(StageType stage)
    {
        if (Find(stage) is not { } target)
            return false;
        _focused = target;
        Stand(target);
        return true;
    }

    protected override void Created()
    {
        touchToClosePanel.Object.Need<Button>().Clicked += Close;
        // Places in front cover the places behind them.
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

    /// <summary>A place that was chosen while the map was hidden is shown now.</summary>
    protected override void Enabled()
    {
        Game.Of<Input>().KeyPressed += GoOn;
        EventManager.Instance.OnRoomEnter += RoomEntered;
        if (_focused is not null)
            Settle();
    }

    protected override void Disabled()
    {
        Game.Of<Input>().KeyPressed -= GoOn;
        EventManager.Instance.OnRoomEnter -= RoomEntered;
        Game.Tweens.Kill(this);
    }

    void RoomEntered(Room room) => Close();

    /// <summary>Any key closes the map, too.</summary>
    void GoOn(Key key)
    {
        if (touchToClosePanel.Object.IsOn && key is not (Key.Touch or Key.MouseLeft))
            Close();
    }

    Tween Fade(float to)
    {
        Game.Tweens.Kill(canvasGroup);
        return Game
            .Tweens.ValueTo(canvasGroup, () => canvasGroup.alpha, alpha => canvasGroup.alpha = alpha, to, FadeSeconds)
            .InRealTime();
    }

    int? Find(StageType stage) => Array.IndexOf(stages, stage) is >= 0 and var found ? found : null;

    Vector2 PlaceOf(int index) => new(index % 2 == 0 ? -step.X : step.X, step.Y * index);

    /// <summary>In the campaign, the title also has the stage's number.</summary>
    void ShowTitle(StageType stage)
    {
        CampaignStage run = CampaignStage.OfRun;
        bool isNumbered = SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.Normal && run.Place == stage;
        stageNameText.WriteBy(() => isNumbered ? run.Title : StageNames.Of(stage).Name);
    }

    void Focus(int target, bool animate)
    {
        _focused = target;
        for (int i = 0; i < _places.Count; i++)
            _places[i].Show(i - target);
        goal.picture = _places.Skip(target).FirstOrDefault(one => goals.Contains(one.type))?.stageImage.picture;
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

    void ShowHero() => heroLook.Apply(GameManager.Instance.currentPlayerType);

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

    /// <summary>Shows the hero one step later, since a figure that was just switched on isn't ready.</summary>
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

    /// <summary>The road lights up stone by stone while the hero hops along it, and then the mist clears.</summary>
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
        yield return Game.Tweens.Run(next, MistSeconds, part => next.ShowMist(1 - part)).InRealTime();
        Focus(target, animate: true);
    }
}
