/*
 * Checks the text that the popup shows for an event mode: it ends in a number while there is a
 * reward to earn, and is the bare task once the first clear of the level has been paid.
 */
using Xunit;

public sealed class ModeBriefingTests : IDisposable
{
    readonly ModeGame _game = new();

    static string Told => PopupCanvasManager.Instance.eventModeDescriptionPopup.messageText.Value;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(GameModeType.GoldenGhoul)]
    [InlineData(GameModeType.TrialOfBlasphemer)]
    [InlineData(GameModeType.Classic)]
    public void A_mode_that_pays_says_how_much(GameModeType mode)
    {
        _game.Enter(mode);
        Assert.Matches(@"\d$", Told);
    }

    [Fact]
    public void Waves_that_have_paid_before_promise_nothing()
    {
        _game.Enter(GameModeType.TrialOfBlasphemer);
        ProgressSave run = ModeGame.Save.Progress;
        WaveModeProgressCache.ApplyServerProgress(
            new()
            {
                chapterId = run.selectedWaveModeChapterId,
                firstClearRewardClaimedLevels = [run.selectedEventModeLevel],
            }
        );
        // Entering the mode has already written the text, so the room has to start again for the
        // claimed level to show in it.
        ModeGame.Run.BroadcastRoomStart(ModeGame.Run.CurrentRoom.roomData);
        Assert.Equal(ModeBriefing.WhatToDo(GameModeType.TrialOfBlasphemer), Told);
    }
}
