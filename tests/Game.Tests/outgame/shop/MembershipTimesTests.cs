/*
 * Checks when the shop asks the server about memberships, how it reads the ends it is told, and
 * how it puts them into words. SignInTo puts an InstantServer in place before signing in, and
 * Answer hands it replies built with Entitlement, which are given in the order they were added.
 * Expiry times count from the moment the reply is built, so running the driver on lets them pass.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class MembershipTimesTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");

    static ShopManager Shop => ShopManager.Instance;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_purchase_is_asked_for_although_an_older_question_is_on_its_way()
    {
        InstantServer server = SignInTo();
        var answered = new TaskCompletionSource();
        // Both questions are held back until this task completes. The first reply has no
        // membership and the second has one, so the shop is right only if the forced call sends a
        // question of its own and that answer prevails.
        server.Until = answered.Task;
        Task first = Shop.SyncMembershipFromCloudAsync(force: false),
            bought = Shop.SyncMembershipFromCloudAsync(force: true);
        Answer(server);
        Answer(server, Entitlement("membership_fullness", "active", lastsMs: 5000));
        answered.SetResult();
        _driver.StepUntil(() => first.IsCompleted && bought.IsCompleted, maxSeconds: 5);
        Assert.True(Shop.IsFullnessActive);
        // An answer is good for a minute.
        int asked = server.Requests.Count;
        Assert.True(Shop.SyncMembershipFromCloudAsync(force: false).IsCompleted);
        Assert.Equal(asked, server.Requests.Count);
    }

    [Fact]
    public void A_membership_lasts_to_the_latest_end_that_the_server_tells()
    {
        InstantServer server = SignInTo();
        Answer(
            server,
            Entitlement("membership_fullness", "active", lastsMs: 5000),
            Entitlement("membership_fullness", "active", lastsMs: 3000),
            Entitlement("membership_mining", "expired", lastsMs: 5000),
            """{"entitlementId":"ad_removal","status":"active","isPermanent":true}"""
        );
        _driver.Ask(static _ => Shop.SyncMembershipFromCloudAsync(force: true));
        Assert.Equal(
            (true, true, false, false),
            (Shop.IsAdRemovalActive, Shop.IsFullnessActive, Shop.IsMiningActive, Shop.IsGoldenGoblinActive)
        );
        Assert.Equal((ShopManager.PermanentMembershipExpiry, null), (Shop.AdRemovalExpiresAt, Shop.MiningExpiresAt));
        // After 3.5 seconds the shorter entry is over and the longer one isn't; after 6 seconds in
        // all both are.
        _driver.Run(3.5f);
        Assert.True(Shop.IsFullnessActive);
        _driver.Run(2.5f);
        Assert.False(Shop.IsFullnessActive);
    }

    [Fact]
    public void A_membership_whose_purchase_is_told_twice_lasts_no_longer()
    {
        _driver.SignIn("a");
        Shop.OnMembershipPurchased("fullness_membership_28d");
        Shop.OnMembershipPurchased("fullness_membership_28d");
        // The expiry is in seconds and the clock in milliseconds. Both purchases count 28 days
        // from now, so the second doesn't add up to 56.
        TimeSpan left = TimeSpan.FromSeconds(Shop.MembershipFullnessExpiresAt - DailyResetPolicy.NowUtcMs / 1000);
        Assert.Equal(28, Math.Round(left.TotalDays));
    }

    [Theory]
    [InlineData("main_001", 3, false)]
    [InlineData("main_001", 4, true)]
    [InlineData("main_002", 0, true)]
    public void What_a_cleared_stage_may_have_won_is_asked_for(string chapter, int stage, bool isAsked)
    {
        InstantServer server = SignInTo();
        // The limit lies between index 3 and 4 of the first chapter, and index 0 of the second is
        // already past it. The question must go out at once, as the driver doesn't run before the
        // check.
        Shop.Members.FollowClear(new() { chapterId = chapter, stageIndex = stage });
        Assert.Equal(isAsked, server.Asked == "iapRestoreEntitlements");
    }

    /// <summary>
    /// 1,500,000,000 seconds are about 47 years, which reads as forever, while null gives an empty
    /// text.
    /// </summary>
    [Theory]
    [InlineData(-1, "Expired")]
    [InlineData(3 * 86_400, "3 d left")]
    [InlineData(1_500_000_000, "Forever")]
    public void How_long_a_membership_lasts_is_told_in_words(long seconds, string told)
    {
        Game.Of<Texts>().Language = "en";
        Assert.Equal(told, ShopManager.FormatRemainingDays(DailyResetPolicy.NowUtcMs / 1000 + seconds));
        Assert.Equal("", ShopManager.FormatRemainingDays(null));
    }

    [Fact]
    public void Another_account_waits_only_for_an_answer_of_its_own()
    {
        _driver.SignIn();
        MembershipTimes members = Shop.Members;
        // The unforced read after ClearAll must neither join this one nor be cancelled with it.
        Task before = members.Read(force: true);
        AccountScopedCacheCoordinator.ClearAll();
        Task own = members.Read(force: false);
        _driver.Run(0.5f);
        Assert.Equal((TaskStatus.Canceled, TaskStatus.RanToCompletion), (before.Status, own.Status));
    }

    InstantServer SignInTo()
    {
        var server = new InstantServer();
        FirebaseHttpClient.SetInstanceForTests(server);
        _driver.SignIn("a");
        return server;
    }

    static void Answer(InstantServer server, params string[] entitlements) =>
        server.Answer($$"""{"entitlements":[{{string.Join(',', entitlements)}}]}""");

    static string Entitlement(string id, string status, long lastsMs) =>
        $$"""
            {
                "entitlementId":"{{id}}","status":"{{status}}",
                "expiresAtEpochMs":{{DailyResetPolicy.NowUtcMs + lastsMs}}
            }
            """;
}
