using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.IAP;

/// <summary>Asks before a purchase whether this account may pay, and whether a guest knows what he risks.</summary>
static class PurchasePreflight
{
    /// <summary>Null when the purchase can go on. Otherwise the message that says why not.</summary>
    public static async Task<string?> Ask()
    {
        ServerAnswer<IapPreflightResponse> told = await BackendClient.Ask(
            BackendClients.Iap.PreflightAsync(CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return StoreMessages.PreflightFailed;
        switch (answer.accountStatus)
        {
            case "" or AccountStatusValues.Normal:
                break;
            case AccountStatusValues.Banned
            or AccountStatusValues.Suspended
            or AccountStatusValues.Deleted
            or AccountStatusValues.DeletionRequested:
                return StoreMessages.Blocked + answer.accountStatus;
            default:
                return StoreMessages.Blocked + "invalid_status";
        }
        if (!answer.requiresGuestWarning)
            return null;
        GuestPurchaseChoice choice = await GuestPurchaseWarningController.ShowAsync();
        if (choice == GuestPurchaseChoice.LinkNow)
            PopupCanvasManager.Instance.OpenAccountPopup();
        return choice == GuestPurchaseChoice.ContinueAsGuest ? null : StoreMessages.Silent;
    }
}
