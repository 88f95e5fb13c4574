using OutGame.Auth;
using Xunit;

public sealed class MembershipTimesTests
{
    [Fact]
    public void Another_account_waits_only_for_an_answer_of_its_own()
    {
        using var driver = GameDriver.Start("dim", server: new OwnServer());
        driver.SignIn();
        MembershipTimes members = driver.Find<ShopManager>().Members;
        Task before = members.Read(force: true);
        AccountScopedCacheCoordinator.ClearAll();
        Task own = members.Read(force: false);
        driver.Run(0.5f);
        Assert.Equal((TaskStatus.Canceled, TaskStatus.RanToCompletion), (before.Status, own.Status));
    }
}
