using System.Collections;
using Engine;
using static TaughtBlessings;

/// <summary>
/// What the altars on the floors that teach explain, one after the other: a first blessing, a second one beside it, a
/// curse that destroys the third one, and a fourth one that completes a line.
/// </summary>
public sealed class TaughtAltar
{
    const int CursedSlot = Cursed - 1;

    /// <summary>The only slot for each of these blessings. Any later one may lie anywhere.</summary>
    static readonly IReadOnlyList<int> _slots = [0, 1, CursedSlot, CursedSlot];

    readonly TutorialManager _lessons;
    readonly BlessInstance _blessing;

    /// <summary>How many blessings the player has got, with this one.</summary>
    readonly int _count;

    TaughtAltar(TutorialManager lessons, BlessInstance blessing)
    {
        _lessons = lessons;
        _blessing = blessing;
        _count = lessons.Blessings.Count;
    }

    /// <summary>Null outside of the floors that teach.</summary>
    public static TaughtAltar? Begin(BlessInstance blessing)
    {
        if (!TutorialManager.IsTutorialStage)
            return null;
        TutorialManager lessons = TutorialManager.Instance;
        lessons.Blessings.Take();
        return new(lessons, blessing);
    }

    /// <summary>Speaks of blessings before the player sees the board for the first time.</summary>
    public IEnumerator Co_Introduce()
    {
        if (!_lessons.TryBegin(new() { withBlessing = _count }))
            yield break;
        while (_lessons.IsInProgress)
            yield return null;
    }

    public void PrepareBoard()
    {
        BingoManager board = BingoManager.Instance;
        if (_count == Cursed)
        {
            const int FirstLocked = CursedSlot + 1;
            board.SetLockedSlots(
                Enumerable.Range(FirstLocked, board.TotalSlots - FirstLocked),
                notifyBoardUpdated: true
            );
            board.Curses.InitializeCursedSlots([CursedSlot]);
        }
        _lessons.Blessings.Slot = _count <= _slots.Count ? _slots[_count - 1] : null;
    }

    public void BoardOpened()
    {
        // The goal would lie over the board.
        _lessons.HideMilestone();
        if (_count == First)
        {
            // The goal in the HUD stays: this room has a second altar, and the goal may lead there by now.
            _lessons.ShowGuideSimple(TutorialBlockerUI.TutorialGuideType.GetBless);
            return;
        }
        PopupCanvasManager.Instance.tutorialMilestoneUI.ForgetAltar();
        _lessons.Run(Co_Explain());
    }

    public void BoardClosed(bool isLaid)
    {
        _lessons.HideStandaloneGuide();
        if (!isLaid)
        {
            // The altar offers it again, and so does the lesson.
            _lessons.Blessings.TakeBack();
            return;
        }
        _lessons.TryBegin(new() { afterBlessing = _count });
    }

    /// <summary>Explains the board, a frame later, once it can be seen.</summary>
    IEnumerator Co_Explain()
    {
        yield return null;
        if (_count == Line)
            _lessons.Blessings.Given = _blessing;
        _lessons.TryBegin(new() { overBoard = _count });
    }
}
