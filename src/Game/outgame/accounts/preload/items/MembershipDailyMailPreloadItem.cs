using OutGame.IAP;

namespace OutGame.Boot;

/// <summary>Asks for the letters that members get each day.</summary>
public sealed class MembershipDailyMailPreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_PrepareMailbox_Info";
    public bool IsRequired => false;

    public Task RunAsync() => MembershipLetters.Ensure();
}
