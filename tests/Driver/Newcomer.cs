using System.Numerics;
using Engine;

/// <summary>
/// Somebody who has never played, and does only what he is shown: he reads, taps where a hand points, follows arrows
/// and lights, goes where his goal says, and strikes whoever stands in his way.
/// </summary>
public sealed class Newcomer(GameDriver driver, Random chance)
{
    const float ThinkingSeconds = 0.3f,
        PressingSeconds = 0.05f,
        HoldingSeconds = 1;
    static readonly Vector2 _middle = new(540, 900);

    readonly NewcomersWay _way = new(driver, chance);
    double _busyUntil;
    bool _watches;
    (TutorialStepType, int, int) _read;

    /// <summary>How long he reads a line: more for somebody who isn't in a hurry.</summary>
    public float ReadingSeconds { get; init; } = 0.8f;

    /// <summary>Each lesson that he has seen, with the second at which it came.</summary>
    public List<(TutorialStepType Step, double At)> Seen { get; } = [];

    /// <summary>Every pointer whose button was off the screen.</summary>
    public List<string> Lost { get; } = [];

    /// <summary>The signs of the first line that he finished.</summary>
    public BlessTag[] Line { get; private set; } = [];

    /// <summary>What he sees and wants, for the message when he is stuck.</summary>
    public string Trouble =>
        $"lesson {Lessons.CurrentStep}, popup {UIManager.Instance.CurrentOpenPopup}, {Play.CurrentState} at "
        + $"{Play.ActivePlayer?.ThisGrid}, goal {_way.Goal()}, time {driver.Game.Clock.Scale}, stopped "
        + $"{Play.InGamePlayPauseCheck()}, covers {driver.Find<TransitionCanvasManager>().CoverDebugState}";

    GameManager Play => driver.Find<GameManager>();
    TutorialManager Lessons => driver.Find<TutorialManager>();

    /// <summary>Whether a lesson tells him something now. He reads other words, as in a fight, on the way.</summary>
    bool IsTold =>
        Lessons.IsRunningSequence
        && (
            driver.Find<WorldSpaceCanvasRoot>().HasActiveSpeechBubble
            || driver.Find<PopupCanvasManager>().systemMessageUI.IsShowing
        );

    /// <summary>Another number for each speech bubble or message that he is shown.</summary>
    int Bubble =>
        driver.Find<WorldSpaceCanvasRoot>().SpeechBubbleGeneration
        + driver.Find<PopupCanvasManager>().systemMessageUI.ShowGeneration;

    /// <summary>Starts the game for a new player, up to the first words that he hears.</summary>
    public static GameDriver Wake(int seed = 1, bool tellsNews = false)
    {
        GameDriver driver = GameDriver.Start("1.Game", seed: seed, teaches: true, tellsNews: tellsNews);
        SkipStory(driver);
        driver.SignIn();
        driver.StepUntil(() => driver.Find<TutorialManager>().CurrentStep == TutorialStepType.WakeUp, 10);
        return driver;
    }

    /// <summary>Leaves out the story and the choice of a first hero, which come before the first words.</summary>
    public static void SkipStory(GameDriver driver) => driver.Find<TransitionCanvasManager>().Opening.LeaveOut();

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
            _way.Walk();
    }

    /// <summary>Notes a lesson, also one that was over within a step.</summary>
    void See(TutorialStepType step)
    {
        if (Seen.Count == 0 || Seen[^1].Step != step)
            Seen.Add((step, driver.Game.Clock.RealTime));
    }

    /// <summary>Answers whatever lies over the game. False when nothing does, so that he can walk on.</summary>
    bool TryTouch()
    {
        PopupUI? popup = UIManager.Instance.CurrentOpenPopup;
        if (popup is SettingsPopupUI)
        {
            driver.Press(Key.Escape);
            return true;
        }
        if (driver.Game.Scenes.Find<ScreenPointer>() is { } pointer)
        {
            Follow(pointer);
            return true;
        }
        bool isTold = IsTold;
        if (isTold && TryRead())
            return true;
        if (popup is null && driver.Game.Scenes.Find<KeyGuide>() is { } shown)
        {
            driver.Press(GameDriver.KeyOf(shown.way), shown.isHeld ? HoldingSeconds : PressingSeconds);
            return true;
        }
        if (isTold)
        {
            Tap(_middle);
            return true;
        }
        if (popup is null)
            return TryReadNews();
        Answer(popup);
        return true;
    }

    void Follow(ScreenPointer pointer)
    {
        if (pointer.Found is not { } found || !IsOnScreen(found))
            Lost.Add($"{pointer}: {pointer.target}");
        Tap(pointer.Found?.AreaOnCanvas.Middle ?? _middle);
    }

    void Answer(PopupUI popup)
    {
        switch (popup)
        {
            case BlessBingoPopup board:
                Lay(board);
                break;
            // The words go by a key, and the button takes a while to fill.
            case KarmaSelectUI { words.waitsForTap.IsActive: false, footer.isLocked: true }:
                break;
            case KarmaSelectUI cards:
                driver.Press(cards.choiceController.CurrentChoice.isSkipChoice ? Key.Right : Key.Enter);
                break;
            case KarmaShopPopup shop:
                Buy(shop.Object.Get<KarmaUIController>());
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

    /// <summary>Lays the blessing where a hand points, or anywhere.</summary>
    void Lay(BlessBingoPopup board)
    {
        if (board.ConfirmButton.isPressable)
        {
            driver.Click(board.ConfirmButton);
            return;
        }
        if (!board.SourceBlessSlot.IsActive)
            return;
        BingoSlotUI[] slots = board.CurrentBoard.slots;
        Component onto = SlotPointer.FindSlot(board) is { } shown ? shown : slots[chance.Next(slots.Length)];
        driver.Drag(board.SourceBlessSlot, onto, restSeconds: 0.3f);
    }

    void Buy(KarmaUIController counter)
    {
        if (counter.reincarnateButton is { IsActive: true, isPressable: true })
            driver.Click(counter.reincarnateButton);
        else if (counter.purchaseButton is { IsActive: true, isPressable: true })
            driver.Click(counter.purchaseButton);
        else if (Array.Find(counter.slots, static place => place.IsActive) is { } gift)
            driver.Click(gift.buyButton);
    }

    bool TryReadNews()
    {
        if (driver.Find<PopupCanvasManager>() is not { IsTutorialContentsOpenPopupOpen: true } hub)
            return false;
        Tap(_middle);
        if (hub.IsTutorialContentsOpenPopupOpen)
            driver.Press(Key.Escape);
        return true;
    }

    /// <summary>He reads to the end before he taps or presses what he is shown.</summary>
    bool TryRead()
    {
        (TutorialStepType, int, int) line = (Lessons.CurrentStep, Lessons.Words.Index, Bubble);
        if (line == _read)
            return false;
        _read = line;
        _busyUntil = driver.Game.Clock.RealTime + ReadingSeconds;
        return true;
    }

    void Tap(Vector2 place)
    {
        driver.Tap(place);
        _busyUntil = driver.Game.Clock.RealTime + ThinkingSeconds;
    }

    static bool IsOnScreen(Box box) =>
        new Area(Vector2.Zero, new(CanvasFit.Width, CanvasFit.Height)).Contains(box.AreaOnCanvas.Middle);
}
