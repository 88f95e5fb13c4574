/*
 * Shows that a server status, where there is one, decides the link state even against a Guest
 * login, that the provider decides when it is null, and that the status "Guest" gives Unknown.
 */
using OutGame.Auth;
using Xunit;

public sealed class GameAccountLinkStateTests
{
    [Fact]
    public void What_the_server_says_of_a_link_counts_more_than_the_login()
    {
        Assert.Equal(
            GameAccountLinkState.ExplicitLinked,
            GameAccountLinkStateHelper.Resolve(null, AuthProviderType.Apple)
        );
        Assert.Equal(
            GameAccountLinkState.PlatformAuto,
            GameAccountLinkStateHelper.Resolve("platform_auto", AuthProviderType.Guest)
        );
        Assert.Equal(GameAccountLinkState.Unknown, GameAccountLinkStateHelper.FromServerStatus("Guest"));
    }
}
