using OutGame.IAP;

namespace OutGame.Boot;

/// <summary>Asks for the letters that members get each day.</summary>
public sealed class MembershipDailyMailPreloadItem : CampPreloadItem
{
    public override Task RunAsync() => MembershipLetters.Ensure();
}
