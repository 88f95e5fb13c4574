using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>Gives a guest a login, so that his heroes outlive this device.</summary>
public sealed class LinkAccountPopupController : AccountBookPopup
{
    public static void RequestLink()
    {
        if (BackendFeatureFlags.UseAccountLinking)
            Popups.Open<LinkAccountPopupController>();
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        firstText.Show(BackendEndpoints.IsElsewhere ? "account.link.info" : "account.link.info_here");
    }

    protected override Task Go(AuthProviderType provider) => AccountFlows.Short.Link(provider);
}
