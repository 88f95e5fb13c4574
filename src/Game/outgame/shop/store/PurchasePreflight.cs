/*
 * Turns one answer of the server into null, which lets PurchaseFlow go on to the store, or an
 * obstacle that ends the purchase. The account's status is judged before the guest warning, so a
 * blocked account is refused without being asked anything.
 */
using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.IAP;

/// <summary>Asks before a purchase whether this account may pay, and whether a guest knows what he risks.</summary>
static class PurchasePreflight
{
    /// <summary>Null when the purchase can go on.</summary>
    public static async Task<PurchaseFlow.Obstacle?> Ask()
    {
        ServerAnswer<IapPreflightResponse> told = await BackendClient.Ask(
            BackendClients.Iap.PreflightAsync(CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return new(StoreMessages.PreflightFailed);
        switch (answer.accountStatus)
        {
            case "" or AccountStatusValues.Normal:
                break;
            case AccountStatusValues.Banned
            or AccountStatusValues.Suspended
            or AccountStatusValues.Deleted
            or AccountStatusValues.DeletionRequested:
                return new(StoreMessages.BlockedFor(answer.accountStatus));
            // A status that isn't listed above blocks the purchase, so a new one on the server
            // stops buying until it has a case here.
            default:
                return new(StoreMessages.BlockedFor("invalid_status"));
        }
        if (!answer.requiresGuestWarning)
            return null;
        GuestPurchaseChoice choice = await GuestPurchaseWarningController.ShowAsync();
        if (choice == GuestPurchaseChoice.LinkNow)
            PopupCanvasManager.Instance.OpenAccountPopup();
        // LinkNow ends this purchase, too. The obstacle has no message, so Stop in PurchaseFlow
        // ends it silently.
        return choice == GuestPurchaseChoice.ContinueAsGuest ? null : new(Message: null);
    }
}
