/*
 * Checks when the camp shows an offer of the shop, both during an arrival and after a purchase.
 * Each test fills _offers, lets it answer by completing Sync, and watches its list of shown
 * offers. CampStands starts an arrival, which holds the camp while it waits for the shop. The way
 * after a purchase starts with HasPendingCommerceWork and a call of NotifyCommerceStateChanged, in
 * that order and without an arrival.
 */
using OutGame.Auth;
using OutGame.IAP;
using Xunit;
using Candidate = OutGame.IAP.LimitedPackageCampService.AutoPopupCandidate;

public sealed class PackageStepsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game");
    readonly Offers _offers = new();

    GameManager Play => _driver.Find<GameManager>();
    bool IsHeld => Play.Arrival.Hold.IsHeld;
    bool IsIdle => _driver.Find<CampArrivalFlowManager>().IsIdle;

    public PackageStepsTests()
    {
        _driver.WaitForCamp();
        // Put in place when the camp already stands, so that getting there leaves no trace in
        // _offers.
        _driver.Game.Add<ICampOffers>(_offers);
    }

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(0.8f, "good")]
    [InlineData(1.6f, null)]
    public void A_quick_shop_shows_one_offer_and_a_slow_one_none(float answerSeconds, string? shown)
    {
        _offers.Candidates.AddRange([
            Candidate.ForPackage("sold out"),
            Candidate.ForPackage("good"),
            Candidate.ForPackage("next"),
        ]);
        Play.Arrival.CampStands();
        _driver.Run(answerSeconds);
        // The camp is held while the shop is silent, but not without end: the limit lies between
        // 0.8 and 1.6 seconds.
        Assert.Equal(shown is not null, IsHeld);
        _offers.Sync.SetResult();
        _driver.Run(0.3f);
        // Of the three candidates the first can't be presented and the third must not follow, so
        // "good" is left. SingleOrDefault would throw at a second offer. After the limit, the late
        // answer must show nothing and must not hold the camp again.
        Assert.Equal((shown is not null, shown), (IsHeld, _offers.Shown.SingleOrDefault()));
        _driver.StepUntil(() => IsIdle && !Play.InGamePlayPauseCheck(), 3);
        Assert.Equal(shown is null ? "visible_wait_budget_exceeded" : null, _offers.Blocked);
        Assert.True(_offers.Shown.Count <= 1);
    }

    [Fact]
    public void A_shop_that_fails_offers_what_it_knew()
    {
        _offers.Candidates.Add(Candidate.ForPackage("good"));
        // The task has failed before the arrival asks for it. The candidates are there regardless,
        // and the arrival has to go on to them.
        _offers.Sync.SetException(new InvalidOperationException("closed"));
        Play.Arrival.CampStands();
        _driver.StepUntil(() => IsIdle && !IsHeld, 3);
        Assert.Equal(["good"], _offers.Shown);
    }

    [Fact]
    public void A_bundle_opens_as_quickly_as_a_package_and_alone()
    {
        _offers.Candidates.AddRange([
            Candidate.ForBundle("steps", LimitedPackageCampService.AutoPopupPresentation.StepUpBundle, [new(), new()]),
            Candidate.ForPackage("good"),
        ]);
        _offers.Sync.SetResult();
        Play.Arrival.CampStands();
        _driver.Run(0.3f);
        // After 0.3 seconds the bundle is still being read, which takes 0.5. The second look,
        // after the flow has come to rest, is the one that proves that no package follows.
        Assert.Equal(["steps"], _offers.Shown);
        _driver.StepUntil(() => IsIdle && !IsHeld, 2);
        Assert.Equal(["steps"], _offers.Shown);
    }

    [Fact]
    public void An_offer_does_not_cover_what_the_player_has_opened()
    {
        _offers.Candidates.Add(Candidate.ForPackage("good"));
        Play.Arrival.CampStands();
        GiveUpPopup question = Popups.Get<GiveUpPopup>();
        // Opened after the arrival has begun but before the shop answers, so the check for other
        // popups must come after the answer.
        question.Open(null, null);
        _offers.Sync.SetResult();
        _driver.Run(1);
        Assert.Empty(_offers.Shown);
        question.Close();
        _driver.StepUntil(() => _offers.Shown.Count == 1, 2);
    }

    [Fact]
    public void After_a_purchase_the_next_offer_waits_until_nothing_else_is_open()
    {
        _offers.Candidates.Add(Candidate.ForPackage("good"));
        _offers.Sync.SetResult();
        GiveUpPopup question = Popups.Get<GiveUpPopup>();
        question.Open(null, null);
        _offers.HasPendingCommerceWork = true;
        // No CampStands here: the pending work and this call alone must bring the offer.
        LimitedPackageCampService.NotifyCommerceStateChanged(AccountScopedCacheCoordinator.CurrentGeneration);
        _driver.Run(1);
        Assert.Empty(_offers.Shown);
        question.Close();
        _driver.StepUntil(() => _offers.Shown.Count == 1, 2);
        // The offer is still being read at this moment, yet the camp isn't held, unlike during an
        // arrival.
        Assert.False(IsHeld);
    }

    [Fact]
    public void Whoever_buys_what_he_is_offered_after_a_purchase_is_offered_the_next()
    {
        // A newcomer would see only one of them.
        SaveLoadDataManager.Instance.Server.deathCount = 6;
        _offers.Candidates.Add(Candidate.ForPackage("good"));
        _offers.Sync.SetResult();
        _offers.HasPendingCommerceWork = true;
        LimitedPackageCampService.NotifyCommerceStateChanged(AccountScopedCacheCoordinator.CurrentGeneration);
        _driver.StepUntil(() => _offers.Shown.Count == 1, 2);
        // The second purchase comes while the first offer is still open, and must not be lost.
        // Showing doesn't remove a candidate, so "good" simply opens twice.
        LimitedPackageCampService.NotifyCommerceStateChanged(AccountScopedCacheCoordinator.CurrentGeneration);
        _driver.StepUntil(() => _offers.Shown.Count == 2, 2);
    }

    /// <summary>He has bought something, and tries a hero before he is back in the camp.</summary>
    [Fact]
    public void It_waits_also_until_a_hero_was_tried()
    {
        _offers.Candidates.Add(Candidate.ForPackage("good"));
        _offers.Sync.SetResult();
        PopupCanvasManager.Instance.OpenCharacterSelectPopup();
        _offers.HasPendingCommerceWork = true;
        LimitedPackageCampService.NotifyCommerceStateChanged(AccountScopedCacheCoordinator.CurrentGeneration);
        Play.RequestEnterCharacterPractice(
            PlayerType.Mage,
            CharacterPracticeReturnTarget.CharacterInfo,
            pickupBanner: null,
            skinIndex: -1
        );
        _driver.Run(5);
        // Without this check the list could be empty just because the practice had never begun.
        Assert.True(Play.IsCharacterPracticeActive);
        Assert.Empty(_offers.Shown);
        // Nothing is notified again, so the wish for an offer has to survive the practice.
        Play.RequestExitCharacterPractice();
        _driver.StepUntil(() => _offers.Shown.Count == 1, 10);
    }
}
