/*
 * Checks when a player is asked for a store review before a normal run, and that the run goes on
 * whatever the store does. BeReady fulfils the conditions for an account, a test adds a store or
 * leaves it out, and Ask plays the request through to its end. What was answered is kept in the
 * save together with the account's ID.
 */
using Xunit;

public sealed class InAppReviewServiceTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game");

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static bool Asks => InAppReviewService.ShouldPromptBeforeNormalRunEntryForTutorialSkip();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Without_a_store_nobody_is_asked()
    {
        BeReady();
        Assert.False(Asks);
        // Without a store the question also doesn't count as shown, so it can still come later.
        Assert.False(Save.Local.inAppReviewPromptShown);
    }

    [Fact]
    public void Who_has_answered_is_asked_no_more_but_another_account_is()
    {
        BeReady();
        _driver.Game.Add<IStoreReview>(new Store());
        Assert.True(Asks);
        Ask();
        Assert.Equal(
            (true, "ann", false),
            (Save.Local.inAppReviewPromptShown, Save.Local.inAppReviewPromptShownUid, Asks)
        );
        OutGame.Analytics.AnalyticsJournal.Instance.WasReviewTried = false; // As after the next start.
        // The mark of this session is gone, so only the saved answer of ann can hold the question
        // back now.
        Assert.False(Asks);
        BeReady("bob");
        Assert.True(Asks);
    }

    [Fact]
    public void A_store_that_does_not_answer_holds_nobody_up_twice()
    {
        BeReady();
        _driver.Game.Add<IStoreReview>(new Store { IsSilent = true });
        Ask();
        // The silent store leaves no answer in the save, yet the question isn't asked again in
        // this session.
        Assert.Equal((false, false), (Save.Local.inAppReviewPromptShown, Asks));
        Assert.Contains(
            "[InAppReviewService] RequestReviewFlow timed out after 12s — skipping review, continuing camp entry.",
            _driver.Log.Warnings
        );
    }

    void BeReady(string uid = "ann")
    {
        _driver.SignIn(uid);
        InAppReviewService.MarkTutorialSkipUsed();
        // With -1 no normal stage is cleared and nobody is asked; 0 already counts as cleared and
        // makes the player ready.
        Save.Server.highestNormalStageCleared = -1;
        Assert.False(Asks);
        Save.Server.highestNormalStageCleared = 0;
    }

    void Ask()
    {
        bool isOver = false;
        GameManager.Instance.Run(
            InAppReviewService.CoRequestReviewBeforeNormalRunEntryThenContinue(() => isOver = true)
        );
        // The limit lies just above the 12 seconds after which the service gives up on a silent
        // store.
        _driver.StepUntil(() => isOver, 13);
    }

    sealed class Store : IStoreReview
    {
        public bool IsSilent { get; init; }

        /// <summary>
        /// Nobody completes the first task, so a silent store keeps its caller waiting until the
        /// caller's own timeout.
        /// </summary>
        public Task<object> RequestReviewFlow() =>
            IsSilent ? new TaskCompletionSource<object>().Task : Task.FromResult(new object());

        public Task LaunchReviewFlow(object review) => Task.CompletedTask;
    }
}
