/*
 * Disturbs popups while they open, wait or close, and checks that the next question, reward or
 * wait still works. The disturbances are an answer that throws, a parent that is switched off, a
 * change of scene, a missing label and a cover. Failures inside the game are collected in the
 * driver's log, so tests that cause one on purpose count it and clear the log before they go on.
 * As in play, the popups need time to run before they hear a click and after they are closed.
 */
using System.Collections;
using Engine;
using Xunit;

/// <summary>What players ask, get and wait for goes on after anything that comes between.</summary>
public sealed class PopupTroubleTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    PopupCanvasManager Hub => _driver.Find<PopupCanvasManager>();
    SceneObject Wheel => Hub.loading.loadingPopup.Object;
    bool PlayWaits => _driver.Find<GameManager>().InGamePlayPauseCheck();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void An_answer_that_fails_leaves_the_question_ready_for_the_next_one()
    {
        string told = "";
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        Ask(() => throw new InvalidOperationException("the save is gone"));
        Assert.Single(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
        // The popup has to go and the game to continue, although the answer failed.
        Assert.False(popup.Object.IsActive || PlayWaits);
        Ask(() => told += "yes");
        Assert.Equal("yes", told);

        void Ask(Action answer)
        {
            // Replaced by the next line before anybody could answer it, so its text must never
            // turn up.
            popup.Open(() => told += "an older question", null);
            popup.Open(answer, null);
            _driver.Run(0.4f);
            _driver.Click(popup.confirmButton);
            _driver.Run(0.3f);
        }
    }

    /// <summary>It would be lost otherwise, and whoever waits for its answer would wait for good.</summary>
    [Fact]
    public void A_question_that_is_asked_while_the_last_one_still_goes_gets_its_own_answer()
    {
        string told = "";
        Popups.Get<GiveUpPopup>().Open(() => told += "first", null);
        _driver.Run(0.5f);
        _driver.Click(Popups.Get<GiveUpPopup>().confirmButton);
        // Asked right after the click, while the first question is still closing, so that closing
        // must not take the new callback with it.
        Popups.Get<GiveUpPopup>().Open(() => told += " second", null);
        _driver.Run(0.5f);
        _driver.Click(Popups.Get<GiveUpPopup>().confirmButton);
        Assert.Equal("first second", told);
    }

    [Fact]
    public void A_question_whose_screens_were_hidden_for_a_while_still_has_its_answer()
    {
        string told = "";
        GiveUpPopup popup = Popups.Get<GiveUpPopup>();
        popup.Open(() => told += "yes", null);
        _driver.Run(0.5f);
        // Switching off the group also switches off the open popup inside it, which must not count
        // as closing: the callback has to be there when the group comes back.
        Hub.GetSafeAreaGroupTransform().IsOn = false;
        _driver.Step();
        Hub.GetSafeAreaGroupTransform().IsOn = true;
        _driver.Run(0.5f);
        _driver.Click(popup.confirmButton);
        Assert.Equal("yes", told);
    }

    [Fact]
    public void No_popup_fails_when_all_are_put_away_or_go_with_their_scene()
    {
        var popups = new List<PopupUI>();
        foreach (Template template in _driver.Content.All<Template>())
        {
            SceneObject made = template.Make().Object;
            // Switched off before it joins the tree, so that it is opening that makes it active.
            made.IsOn = false;
            made.SetParent(Hub.GetSafeAreaGroupTransform());
            if (made.Get<PopupUI>() is { } popup)
                popups.Add(popup);
        }
        // Loading the scene comes last, because the popups go with the old one. The second round
        // also shows that they can be opened again after they were all put away by force.
        foreach (Action way in (Action[])[UIManager.Instance.ForceCloseAll, () => _driver.Game.Scenes.Load("ground")])
        {
            popups.ForEach(static popup => popup.Open());
            _driver.Run(0.5f);
            Assert.All(popups, static popup => Assert.True(popup.IsOpen));
            // Popups opened without any data may have logged errors, and only those that come from
            // putting them away count here.
            _driver.Log.Errors.Clear();
            way();
            _driver.Run(0.5f);
            Assert.Empty(_driver.Log.Errors);
        }
    }

    [Fact]
    public void Rewards_that_can_not_be_shown_leave_room_for_the_next_ones()
    {
        RewardPopup popup = Popups.Get<RewardPopup>();
        Text about = popup.about;
        // Without this label the popup can't be filled, which makes showing the reward fail.
        popup.about = null;
        Hub.rewards.Show(ItemIDType.RedHeart, 1);
        _driver.Run(0.5f);
        Assert.False(popup.IsOpen || PlayWaits);
        Assert.Single(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
        popup.about = about;
        Hub.rewards.Show(ItemIDType.RedHeart, 2);
        _driver.Run(0.5f);
        // The failed reward must not block those after it, and this one has to pause the game
        // again.
        Assert.True(popup.IsOpen && PlayWaits);
    }

    /// <summary>The stack tells only of its newest movement, and a popup without one ends that at once.</summary>
    [Fact]
    public void Rewards_are_shown_also_while_those_before_them_still_go()
    {
        SceneObject bare = new("Bare", Hub.GetSafeAreaGroupTransform()) { IsOn = false };
        bare.Add(new Box());
        PopupUI behind = bare.Add(new PopupUI { animType = PopupAnimType.None });
        behind.Open();
        _driver.Run(0.7f);
        Hub.rewards.Show(ItemIDType.RedHeart, 1);
        _driver.Run(1);
        RewardPopup popup = Popups.Get<RewardPopup>();
        popup.Close();
        // Without an animation this one is gone at once, while the reward popup above it is still
        // on its way out.
        behind.Close();
        _driver.Step();
        // Makes sure that the case is really there: the popup is still seen, yet the stack reports
        // no movement. Whoever relied on the stack alone would show the next reward too soon.
        Assert.True(popup.IsActive && !UIManager.Instance.IsTransitioning);
        Hub.rewards.Show(ItemIDType.RedHeart, 2);
        _driver.Run(1);
        Assert.True(popup.IsOpen);
    }

    [Fact]
    public void Escape_answers_no_question_that_a_cover_hides()
    {
        TransitionCanvasManager covers = _driver.Open<TransitionCanvasManager>();
        GiveUpPopup popup = Popups.Open<GiveUpPopup>();
        _driver.Run(0.5f);
        covers.Cover(TransitionType.Fade);
        _driver.Run(1.5f);
        _driver.Press(Key.Escape);
        Assert.True(popup.IsOpen);
        covers.Uncover(TransitionType.Fade);
        _driver.Run(1.5f);
        // The same key closes the popup once the cover has gone, so it was the cover that held it
        // back before.
        _driver.Press(Key.Escape);
        Assert.False(popup.IsOpen);
    }

    [Fact]
    public void Without_a_dim_taps_stay_away_from_the_game_also_after_all_popups_were_hidden()
    {
        SceneObject bare = new("Bare", Hub.GetSafeAreaGroupTransform()) { IsOn = false };
        bare.Add(new Box());
        bare.Add(new PopupUI()).Open();
        _driver.Run(0.5f);
        // One step with the group off and the next with it on again must not lose what keeps taps
        // from the game.
        Hub.GetSafeAreaGroupTransform().IsOn = false;
        _driver.Step();
        Hub.GetSafeAreaGroupTransform().IsOn = true;
        _driver.Step();
        Assert.True(_driver.Game.Screens.Covers(new(100, 900)));
    }

    [Fact]
    public void The_wheel_turns_until_the_last_task_has_ended()
    {
        Hub.loading.ShowDuring(Co_Take(1));
        Hub.loading.ShowDuring(Co_Take(0.1f));
        int handle = Hub.loading.ShowIfSlow(0);
        // Gives back only its own claim on the wheel, and both tasks still hold theirs.
        Hub.loading.Hide(handle);
        // By now the task of 0.1 s has ended and the one of 1 s has not. At 1.1 s both are over
        // and the wheel has to be gone.
        _driver.Run(0.9f);
        Assert.True(Wheel.IsActive);
        _driver.Run(0.2f);
        Assert.False(Wheel.IsActive);

        static IEnumerator Co_Take(float seconds)
        {
            yield return Wait.RealSeconds(seconds);
        }
    }
}
