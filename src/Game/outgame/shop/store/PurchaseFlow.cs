using Engine;
using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.IAP;

/// <summary>
/// Leads from the tap to the store's own question. There is one purchase at a time, under the loading wheel, which goes
/// whatever ends it.
/// </summary>
sealed class PurchaseFlow(IAPManager iap)
{
    /// <summary>The purchase that is under way.</summary>
    Gate? _gate;
    bool _isBound;

    public bool IsBusy => _gate is not null;

    /// <param name="period">The weeks to which the package is bound, if it is.</param>
    public async Task Buy(string? product, string? period)
    {
        string channel = ReleaseChannelContext.Channel;
        if (Refuse(product, period) is { } refusal)
        {
            ShowFailure(refusal);
            return;
        }
        string id = product!; // Refused otherwise.
        Gate gate = _gate = new(id, PopupCanvasManager.Instance.loading);
        gate.Wheel.Show();
        try
        {
            string? problem = await Prepare(id, period, IsSame);
            if (_gate != gate)
                return;
            if (problem is null)
                iap.Store.Buy(iap.Shelf.StoreIdOf(id));
            else
                Stop(gate, problem);
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Error($"[store] {id} could not be bought", problem);
            Stop(gate, StoreMessages.Unknown);
        }

        bool IsSame() => _gate == gate && channel == ReleaseChannelContext.Channel;
    }

    /// <summary>Ends the purchase of a product. Any other one goes on.</summary>
    public void End(string product)
    {
        if (_gate is { } gate && gate.Product == product)
            End(gate);
    }

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public void Forget()
    {
        if (_gate is { } gate)
            End(gate);
    }

    /// <param name="key">A key of the game's own texts. Anything else isn't for players.</param>
    public static void ShowFailure(string key)
    {
        // The scene may have gone while the store was asked, and the title has no messages.
        if (key.Length > 0)
            PopupCanvasManager.InstanceOrNone?.ShowSystemMessage(key, SystemMessages.UsualSeconds);
    }

    /// <summary>
    /// Says why a product can't be bought now; null when it can. The store is asked again for an order that is open.
    /// </summary>
    string? Refuse(string? product, string? period)
    {
        bool isPickup =
                iap.TryGetPackage(product, out PackageEntry? package) && PickupPackagePolicy.IsPickup(package.Category),
            hasPeriod = !string.IsNullOrEmpty(period);
        if (isPickup != hasPeriod)
            return StoreMessages.NotForSale;
        if (isPickup && !PickupPackagePolicy.TryGetAvailable(product, period, out _, out _, out _))
            return StoreMessages.NotForSale;
        if (string.IsNullOrWhiteSpace(product))
            return StoreMessages.NoProduct;
        if (iap.Catalog.IsRefreshing && !IAPManager.IsAlwaysThere(product))
            return StoreMessages.NotForSale;
        if (!ShopManager.Instance.IsPackagePurchasable(product))
        {
            iap.Passes.Forget(product);
            return StoreMessages.NotForSale;
        }
        if (iap.Orders.IsWaiting(product))
        {
            // The store is asked once more for the order that was paid.
            if (iap.IsInitialized())
                iap.Store.FetchPurchases();
            return StoreMessages.StillOpen;
        }
        if (_gate is null)
            return null;
        // A second tap must not make the first one forget which pass it buys.
        if (_gate.Product != product)
            iap.Passes.Forget(product);
        return StoreMessages.StillOpen;
    }

    /// <summary>
    /// Prepares the question to the store. Null when it can be asked; otherwise the message that says why not, which is
    /// empty when the player knows it.
    /// </summary>
    async Task<string?> Prepare(string product, string? period, Func<bool> isSame)
    {
        string? blocked = BackendFeatureFlags.UseGuestPurchaseWarning ? await PurchasePreflight.Ask() : null;
        if (blocked is not null)
            return blocked;
        bool isOpen = iap.IsInitialized() || await iap.Shelf.TryOpen();
        if (!isOpen)
            return StoreMessages.NotOpen;
        if (!iap.IsProductAvailableForPurchase(product))
            return StoreMessages.NotForSale;
        if (!string.IsNullOrEmpty(period))
            return await TryBind(product, period, isSame) ? null : StoreMessages.NotForSale;
        // The binding of an earlier purchase would go with this one too.
        if (_isBound)
            iap.Store.Bind(accountId: null, profileId: null);
        _isBound = false;
        return null;
    }

    /// <summary>The server must know for which weeks this order will be.</summary>
    async Task<bool> TryBind(string product, string period, Func<bool> isSame)
    {
        var asked = new PreparePickupPackagePurchaseRequest
        {
            internalProductId = product,
            periodId = period,
            appVersion = Application.Version,
            platform = OrderCheck.Platform,
            requestId = $"{Guid.NewGuid()}",
        };
        ServerAnswer<PreparePickupPackagePurchaseResponse> told = await BackendClient.Ask(
            BackendClients.Iap.PreparePickupPackagePurchaseAsync(asked, CancellationToken.None)
        );
        if (
            told.Granted is not { } answer
            || !isSame()
            || !PickupPackagePolicy.TryGetAvailable(product, period, out _, out _, out _)
            || !Guid.TryParse(answer.intentId, out Guid intent)
            || intent == Guid.Empty
        )
            return false;
        iap.Store.Bind(PickupPackagePolicy.BuildGoogleObfuscatedAccountId(AuthRuntimeContext.Uid), $"{intent}");
        _isBound = true;
        return true;
    }

    void Stop(Gate gate, string message)
    {
        if (_gate != gate)
            return;
        iap.Passes.Forget(gate.Product);
        End(gate);
        ShowFailure(message);
    }

    void End(Gate gate)
    {
        _gate = null;
        // The wheel may have gone with its scene.
        if (gate.Wheel is { IsAlive: true } wheel)
            wheel.Hide();
    }

    sealed class Gate(string product, LoadingWheel wheel)
    {
        public string Product => product;
        public LoadingWheel Wheel => wheel;
    }
}
