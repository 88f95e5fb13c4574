using System.Numerics;
using Engine;

/// <summary>
/// Somebody who has never played, and does only what he is shown: he reads, taps where a hand points, follows arrows
/// and lights, goes where his goal says, and strikes whoever stands in his way.
/// </summary>
public sealed class Newcomer(GameDriver driver, Random? chance = null)
{
    const float ThinkingSeconds = 0.3f,
        HoldingSeconds = 1;
    static readonly Vector2 _middle = new(540, 900);
    static readonly (Key, Vector2Int)[] _sides =
    [
        (Key.A, new(-1, 0)),
        (Key.D, new(1, 0)),
        (Key.S, new(0, -1)),
        (Key.W, new(0, 1)),
    ];

    readonly Random _chance = chance ?? new(1);
    readonly Dictionary<Grid, Grid?> _from = [];
    readonly Queue<Grid> _open = new();
    readonly List<DangerArea> _red = [];
    double _busyUntil;
    bool _watches;
    (TutorialStepType, int, int) _read;

    /// <summary>What a line takes him, more for somebody who isn't in a hurry.</summary>
    public float ReadingSeconds { get; init; } = 0.8f;

    /// <summary>Each lesson that he has seen, with the second at which it came.</summary>
    public List<(TutorialStepType Step, double At)> Seen { get; } = [];

    /// <summary>Every pointer whose button was off the screen.</summary>
    public List<string> Lost { get; } = [];

    /// <summary>The signs of the first line that he finished.</summary>
    public BlessTag[] Line { get; private set; } = [];

    /// <summary>The game of somebody new, when he hears his first words.</summary>
    public static GameDriver Wake(int seed = 1, bool tellsNews = false)
    {
        GameDriver driver = GameDriver.Start("1.Game", seed: seed, teaches: true, tellsNews: tellsNews);
        driver.SignIn();
        SkipStory(driver);
        driver.StepUntil(() => driver.Find<TutorialManager>().CurrentStep == TutorialStepType.WakeUp, 10);
        return driver;
    }

    /// <summary>And the choice of the first hero, which lie before the first words.</summary>
    public static void SkipStory(GameDriver driver)
    {
        TransitionCanvasManager covers = driver.Find<TransitionCanvasManager>();
        (covers.Opening.firstRunOpeningRoot, covers.Opening.firstCharacterSelectRoot) = (null, null);
    }

    GameManager Play => driver.Find<GameManager>();
    TutorialManager Lessons => driver.Find<TutorialManager>();

    /// <summary>What he sees just now.</summary>
    public string Trouble =>
        $"lesson {Lessons.CurrentStep}, popup {UIManager.Instance.CurrentOpenPopup}, {Play.CurrentState} at "
        + $"{Play.ActivePlayer?.ThisGrid}, goal {Goal()}, time {driver.Game.Clock.Scale}, stopped "
        + $"{Play.InGamePlayPauseCheck()}, covers {driver.Find<TransitionCanvasManager>().CoverDebugState}";

    public void Until(Func<bool> happened, float mostSeconds)
    {
        for (double end = driver.Game.Clock.RealTime + mostSeconds; !happened(); Step())
            if (driver.Game.Clock.RealTime > end)
                throw new TimeoutException($"He doesn't know how to go on: {Trouble}.");
    }

    public void Step()
    {
        if (!_watches)
            Lessons.OnTutorialStepCompleted += See;
        _watches = true;
        driver.Step();
        if (Lessons.CurrentStep is not TutorialStepType.None and var step)
            See(step);
        if (Line.Length == 0 && BingoManager.InstanceOrNone is { CompletedLines: [var line, ..] } board)
            Line =
            [
                .. BingoLines
                    .SlotsOf(line, board.BoardDimension)
                    .Select(slot => board.GetCurrentBoardState().At(slot).ActiveTags.First()),
            ];
        if (driver.Game.Clock.RealTime < _busyUntil)
            return;
        _busyUntil = driver.Game.Clock.RealTime + ThinkingSeconds;
        if (driver.Find<TransitionCanvasManager>() is { IsCovered: true } covers)
        {
            if (covers.resultPanel is { IsActive: true } && covers.IsResultPanelVisible())
                driver.Press(Key.Enter);
            return;
        }
        if (!TryTouch() && !Play.InGamePlayPauseCheck() && driver.Game.Clock.Scale > 0)
            Walk();
    }

    /// <summary>Also what was only said in passing.</summary>
    void See(TutorialStepType step)
    {
        if (Seen.Count == 0 || Seen[^1].Step != step)
            Seen.Add((step, driver.Game.Clock.RealTime));
    }

    /// <summary>Whatever lies over the game comes first.</summary>
    bool TryTouch()
    {
        if (UIManager.Instance.CurrentOpenPopup is SettingsPopupUI)
        {
            driver.Press(Key.Escape);
            return true;
        }
        if (driver.Game.Scenes.Find<ScreenPointer>() is { } pointer)
        {
            if (pointer.Found is not { } found || !IsOnScreen(found))
                Lost.Add($"{pointer}: {pointer.target}");
            Tap(pointer.Found is { } there ? there.AreaOnCanvas.Middle : _middle);
            return true;
        }
        // What is said in a fight he reads on the way.
        bool isTold =
            Lessons.IsRunningSequence
            && (
                driver.Find<WorldSpaceCanvasRoot>().HasActiveSpeechBubble
                || driver.Find<PopupCanvasManager>().systemMessageUI.IsShowing
            );
        if (isTold && BeginsToRead())
            return true;
        if (driver.Game.Scenes.Find<KeyGuide>() is { } shown && UIManager.Instance.CurrentOpenPopup is null)
        {
            driver.Press(
                shown.way switch
                {
                    Direction.Up => Key.W,
                    Direction.Down => Key.S,
                    Direction.Left => Key.A,
                    _ => Key.D,
                },
                shown.isHeld ? HoldingSeconds : 0.05f
            );
            return true;
        }
        if (isTold)
        {
            Tap(_middle);
            return true;
        }
        if (UIManager.Instance.CurrentOpenPopup is not { } popup)
            return NewsIsRead();
        Answer(popup);
        return true;
    }

    void Answer(PopupUI popup)
    {
        switch (popup)
        {
            case BlessBingoPopup board:
                if (board.ConfirmButton.isPressable)
                    driver.Click(board.ConfirmButton);
                else if (board.SourceBlessSlot.IsActive && SlotPointer.FindSlot(board) is { } slot)
                    driver.Drag(board.SourceBlessSlot, slot, restSeconds: 0.3f);
                else if (board.SourceBlessSlot.IsActive)
                    driver.Drag(
                        board.SourceBlessSlot,
                        board.CurrentBoard.slots[_chance.Next(board.CurrentBoard.slots.Length)],
                        restSeconds: 0.3f
                    );
                break;
            case KarmaSelectUI cards:
                driver.Press(cards.choiceController.CurrentChoice.isSkipChoice ? Key.Right : Key.Enter);
                break;
            case KarmaShopPopup shop:
                KarmaUIController counter = shop.Object.Get<KarmaUIController>();
                if (counter.reincarnateButton is { IsActive: true, isPressable: true })
                    driver.Click(counter.reincarnateButton);
                else if (counter.purchaseButton is { IsActive: true, isPressable: true })
                    driver.Click(counter.purchaseButton);
                else if (Array.Find(counter.slots, static place => place.IsActive) is { } gift)
                    driver.Click(gift.buyButton);
                break;
            case CharacterSelectPopupUI { controller.confirmButton: { IsActive: true, isPressable: true } choose }:
                driver.Click(choose);
                break;
            case ContinuePopup { confirmButton: { } goOn }:
                driver.Click(goOn);
                break;
            case DungeonEnterPopupUI gate:
                driver.Click(gate.enterButton);
                break;
            default:
                Tap(_middle);
                if (popup.IsOpen)
                    driver.Press(Key.Escape);
                break;
        }
    }

    bool NewsIsRead()
    {
        if (driver.Find<PopupCanvasManager>() is not { IsTutorialContentsOpenPopupOpen: true } hub)
            return false;
        Tap(_middle);
        if (hub.IsTutorialContentsOpenPopupOpen)
            driver.Press(Key.Escape);
        return true;
    }

    /// <summary>He reads to the end before he taps or presses what he is shown.</summary>
    bool BeginsToRead()
    {
        if ((Lessons.CurrentStep, Lessons.Words.Index, Bubble) is var line && line == _read)
            return false;
        _read = line;
        _busyUntil = driver.Game.Clock.RealTime + ReadingSeconds;
        return true;
    }

    int Bubble =>
        driver.Find<WorldSpaceCanvasRoot>().SpeechBubbleGeneration
        + driver.Find<PopupCanvasManager>().systemMessageUI.ShowGeneration;

    void Tap(Vector2 place)
    {
        driver.Tap(place);
        _busyUntil = driver.Game.Clock.RealTime + ThinkingSeconds;
    }

    static bool IsOnScreen(Box box) =>
        new Area(Vector2.Zero, new(CanvasFit.Width, CanvasFit.Height)).Contains(box.AreaOnCanvas.Middle);

    void Walk()
    {
        if (Play.ActivePlayer is not { IsDie: false, ThisGrid: { } cell })
            return;
        _red.Clear();
        driver.Game.Tree.Root.GetAllInChildren(_red);
        if (IsRed(cell))
        {
            foreach ((Key aside, Vector2Int side) in _sides)
                if (
                    GridRepository.Instance.GetGridAt(cell.pos + side)
                        is { GridTile: not null, GridEntity: null, IsWalkable: true } free
                    && !IsRed(free)
                )
                {
                    driver.Press(aside);
                    return;
                }
        }
        Key way =
            Goal() is { } goal && WayTo(cell, goal) is { } known
                ? known
                : new[] { Key.W, Key.A, Key.S, Key.D }[_chance.Next(4)];
        // He waits before a red cell.
        if (
            GridRepository.Instance.GetGridAt(cell.pos + Array.Find(_sides, side => side.Item1 == way).Item2)
                is not { } next
            || !IsRed(next)
        )
            driver.Press(way);
    }

    /// <summary>It is about to be struck. That is the first thing he has learnt.</summary>
    bool IsRed(Grid cell) => _red.Exists(area => CellOf(area.Object) == cell);

    Grid? Goal()
    {
        if (Play.CurrentRoom is not { } room)
            return null;
        if (Nearest(room.SpawnedEnemies.Where(static foe => !foe.IsDie)) is { } foe)
            return foe;
        if (
            Play.ActivePlayer?.exitDirectionGuide is { } arrows
            && (arrows.blessingPointer.Target ?? arrows.elevatorPointer.Target) is { } shown
        )
            return CellOf(shown);
        var lights = new List<FloorGuideEffect>();
        driver.Game.Tree.Root.GetAllInChildren(lights);
        if (lights.MaxBy(static light => light.Object.Position.Y) is { } far)
            return GridRepository.Instance.GetGridAt(
                (int)MathF.Round(far.Object.Position.X),
                (int)MathF.Round(far.Object.Position.Y)
            );
        return CellOf(
            (
                room.Object.GetInChildren<Npc_Hazel>() is { } keeper
                && SaveLoadDataManager.Instance is { IsDeathTutorialDone: false }
                    ? keeper.Object
                    : null
            )
                ?? (
                    SaveLoadDataManager.Instance
                        is { CurrentStage: StageType.Camp, IsCampBonfireInteractCompleted: false }
                        ? room.Object.GetInChildren<CampFire>()?.Object
                        : null
                )
                ?? AltarIn(room)?.Object
                ?? room.portals.Find(static way => way.IsActive)?.Object
        );
    }

    static BlessingAltarController? AltarIn(RoomController room)
    {
        var altars = new List<BlessingAltarController>();
        room.Object.GetAllInChildren(altars);
        return altars
            .Where(static altar => altar.HasDirectionGuideTarget)
            .MinBy(static altar => altar.Object.Position.Y);
    }

    Grid? Nearest(IEnumerable<Enemy> foes) =>
        Play.ActivePlayer?.ThisGrid is not { } own
            ? null
            : foes.Select(static foe => foe.ThisGrid)
                .OfType<Grid>()
                .MinBy(at => Math.Abs(at.x - own.x) + Math.Abs(at.y - own.y));

    static Grid? CellOf(SceneObject? thing) =>
        thing is null
            ? null
            : GridRepository.Instance.GetGridAt((int)MathF.Round(thing.Position.X), (int)MathF.Round(thing.Position.Y));

    /// <summary>He goes around people and altars, and through pots and cracked walls.</summary>
    Key? WayTo(Grid from, Grid goal)
    {
        _from.Clear();
        _open.Clear();
        _open.Enqueue(from);
        _from[from] = null;
        while (_open.TryDequeue(out Grid? at) && at != goal)
            foreach (Vector2Int side in Grid.Sides)
                if (
                    GridRepository.Instance.GetGridAt(at.pos + side) is { GridTile: not null } next
                    && !_from.ContainsKey(next)
                    && (
                        next == goal
                        || next.IsWalkable
                            && next.GridEntity
                                is null
                                    or Enemy
                                    or GridFeature
                                    {
                                        FeatureBreakType: not (BreakType.UnBreakable or BreakType.Interact)
                                    }
                    )
                )
                {
                    _from[next] = at;
                    _open.Enqueue(next);
                }
        if (!_from.ContainsKey(goal))
            return null;
        Grid step = goal;
        while (_from[step] is { } before && before != from)
            step = before;
        return step.x > from.x ? Key.D
            : step.x < from.x ? Key.A
            : step.y > from.y ? Key.W
            : Key.S;
    }
}
