using System.Collections;
using Engine;
using Xunit;

/// <summary>What players ask, get and wait for goes on after anything that comes between.</summary>
public sealed class PopupTroubleTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    PopupCanvasManager Hub => _driver.Find<PopupCanvasManager>();
    SceneObject Wheel => Hub.loadingPopup!.Object; // The playground has one.
    bool PlayWaits => _driver.Find<GameManager>().InGamePlayPauseCheck();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void An_answer_that_fails_leaves_the_question_ready_for_the_next_one()
    {
        string told = "";
        ConfirmPopupUI popup = Hub.GetGiveUpPopup()!; // The playground has one.
        Ask(() => throw new InvalidOperationException("the save is gone"));
        Assert.Single(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
        Assert.False(popup.Object.IsActive || PlayWaits);
        Ask(() => told += "yes");
        Assert.Equal("yes", told);

        void Ask(Action answer)
        {
            popup.Open(() => told += "an older question", null);
            popup.Open(answer, null);
            _driver.Run(0.3f);
            _driver.Click(popup.confirmButton!);
            _driver.Run(0.3f);
        }
    }

    [Fact]
    public void Rewards_that_can_not_be_shown_leave_room_for_the_next_ones()
    {
        RewardPopup popup = Hub.rewardPopup!; // The playground has one.
        popup.FindPicture = _ => throw new InvalidOperationException("no catalog");
        Hub.OpenRewardPopup(ItemIDType.RedHeart, 1);
        _driver.Run(0.5f);
        Assert.False(popup.IsOpen || PlayWaits);
        Assert.Single(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
        popup.FindPicture = _ => null;
        Hub.OpenRewardPopup(ItemIDType.RedHeart, 2);
        _driver.Run(0.5f);
        Assert.True(popup.IsOpen && PlayWaits);
    }

    [Fact]
    public void The_wheel_turns_until_the_last_task_has_ended()
    {
        Hub.RunLoadingTask(Co_Take(1));
        Hub.RunLoadingTask(Co_Take(0.1f));
        int handle = Hub.ShowLoadingIfSlow(0);
        Hub.HideLoading(handle);
        _driver.Run(0.9f);
        Assert.True(Wheel.IsActive);
        _driver.Run(0.2f);
        Assert.False(Wheel.IsActive);

        static IEnumerator Co_Take(float seconds) { yield return Wait.RealSeconds(seconds); }
    }
}
