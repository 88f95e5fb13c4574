/*
 * Checks how a result appears behind a cover, waits to be confirmed and leads back to the camp,
 * and how the moon festival comes and goes. The callbacks write words into _told, so the order of
 * the steps and the absence of unwanted ones are read from one list. The waits between the calls
 * matter: the same request behaves differently under a closing, a closed and an opening cover.
 */
using Xunit;

public sealed class ResultFlowTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly List<string> _told = [];

    TransitionCanvasManager Covers => _driver.Find<TransitionCanvasManager>();
    ResultPanel Panel => Covers.resultPanel;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_result_is_shown_once_and_waits_to_be_confirmed()
    {
        Covers.ShowResultWithTransition(true, null, null, Tell("before"), Tell("after"), onConfirm: Tell("never"));
        Covers.ShowResultWithTransition(false, null, null, Tell("never"), Tell("never"));
        Covers.ShowBorderBlockadeResultWithTransition(new(), Tell("never"));
        // The first result is still on its way, so both later requests are refused, each with one
        // warning and without running their callbacks.
        Assert.Equal(
            2,
            _driver.Log.Warnings.Count(warning => warning.Contains("RESULT-DUP-AUDIT", StringComparison.Ordinal))
        );
        Assert.Empty(_told);
        // Longer than any other cover may stay.
        _driver.Run(40);
        Assert.Equal(["before", "after"], _told);
        Assert.True(Covers.IsCovered && Panel.victoryConfirmButton.Object.IsActive);
    }

    [Fact]
    public void The_cover_of_a_result_serves_the_way_home()
    {
        Covers.ShowResultWithTransition(true, null, null, onConfirm: Tell("confirmed"));
        _driver.Run(3);
        _driver.Click(Panel.victoryConfirmButton);
        // The cover of the result is still closed and is used again, so "camp" is told within 0.3
        // s instead of after the usual second.
        Covers.HideResultUnderCircle(() => Covers.CoverForCampReturn(Tell("camp")), returnToCamp: true);
        _driver.Run(0.3f);
        Assert.Equal(["confirmed", "camp"], _told);
        Assert.True(Covers.IsCovered && !Covers.IsResultPanelVisible());
        Assert.True(Covers.transitionEffects.Find(effect => effect.type == TransitionType.Circle).IsShown);
        Covers.Uncover(TransitionType.Circle);
        _driver.Run(1.1f);
        // The next way home has a cover of its own, which needs its time.
        Covers.CoverForCampReturn(Tell("again"));
        Assert.DoesNotContain("again", _told);
        _driver.Run(1.2f);
        Assert.Contains("again", _told);
    }

    [Fact]
    public void A_result_waits_for_a_cover_on_its_way_and_replaces_one_that_goes()
    {
        Covers.Cover(TransitionType.Scroll);
        _driver.Run(0.5f);
        Covers.ShowResultWithTransition(false, null, null, Tell("first"));
        // Now 0.8 s after Cover. The result joins the scroll that is closing and is told by 1.2 s;
        // a cover of its own, begun at 0.5 s, would need until 1.5 s.
        _driver.Run(0.3f);
        Assert.Empty(_told);
        _driver.Run(0.4f);
        Assert.Equal(["first"], _told);
        Covers.JustHideResultUI(Tell("hidden"));
        Covers.Uncover(TransitionType.Scroll);
        _driver.Run(0.3f);
        // The scroll is opening and no longer hides enough, so the result needs a full cover:
        // nothing after 0.8 s, told by 1.2 s.
        Covers.ShowResultWithTransition(false, null, null, Tell("second"));
        _driver.Run(0.8f);
        Assert.Equal(["first", "hidden"], _told);
        _driver.Run(0.4f);
        Assert.Equal(["first", "hidden", "second"], _told);
        // At once under a cover that stands.
        Covers.JustHideResultUI();
        Covers.ShowResultWithTransition(false, null, null, Tell("third"));
        Assert.Equal("third", _told[^1]);
    }

    [Fact]
    public void The_board_of_a_result_stays_as_it_was()
    {
        SaveLoadDataManager save = _driver.Manager<SaveLoadDataManager>();
        // Slot 4 is the middle of a board of 3 by 3. Both arrays are marked, so the test holds for
        // whichever of them the capture reads.
        save.Runtime.cursedSlots3x3[4] = save.Runtime.cursedSlots[4] = true;
        TransitionCanvasManager.ResultBoardSnapshot board =
            TransitionCanvasManager.CaptureResultBoardFromBingoManager();
        // Cleared after the capture, so the snapshot must have kept values of its own.
        save.Runtime.cursedSlots3x3[4] = save.Runtime.cursedSlots[4] = false;
        Assert.True(board.IsValid && board.CursedSlots[4]);
        Assert.Equal(board.BoardDimension * board.BoardDimension, board.FrameColors.Length);
    }

    [Fact]
    public void A_way_home_that_fails_does_not_end_in_the_dark()
    {
        // The exception is thrown by the click on the confirm button. It must be logged once, and
        // both the panel and the cover have to go.
        Covers.ShowResultWithTransition(true, null, null, onConfirm: () =>
            throw new InvalidOperationException("the camp is gone")
        );
        _driver.Run(2.6f);
        _driver.Click(Panel.victoryConfirmButton);
        _driver.Run(1.2f);
        Assert.False(Covers.IsCovered || Covers.IsResultPanelVisible());
        Assert.Single(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void The_moon_festival_has_its_own_way_in_and_out()
    {
        Covers.TransitionMoonEvent(Tell("in"), Tell("play"), "Moon festival");
        _driver.Run(4);
        Assert.Equal(["in"], _told);
        _driver.Run(2.5f);
        Assert.True(Covers.ShowMoonEventResultWithTransition(10, 1, 2, 3, Tell("result"), null, null, 0));
        // Refused because the first result is already on its way. The return value tells the
        // caller, and the callback stays silent.
        Assert.False(Covers.ShowMoonEventResultWithTransition(10, 1, 2, 3, Tell("never"), null, null, 0));
        _driver.Run(1.2f);
        Covers.ExitMoonEventResult(Tell("out"));
        _driver.Run(1.4f);
        Assert.Equal(["in", "play", "result", "out"], _told);
        Assert.False(Covers.IsCovered);
    }

    Action Tell(string word) => () => _told.Add(word);
}
