using Audio.SFX;
using Engine;
using OutGame.Auth;

namespace OutGame.IAP;

/// <summary>
/// The server has given what was paid for. Here the game takes it over and confirms the order, in that order: a game
/// that is killed in between is told again. Then it counts as given before, and nothing is shown a second time.
/// </summary>
sealed class PurchaseGrant(IAPManager iap)
{
    /// <summary>
    /// Takes over what was paid. Null when the order is settled, otherwise the message that says why not.
    /// </summary>
    public async Task<string?> Take(
        IapVerifyPurchaseResponse answer,
        StoreOrder order,
        FirebaseIapVerifyKind kind,
        IapVerifyPurchaseRequest request
    )
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        bool isNew = answer.status == "granted",
            isByMail =
                answer.rewardMailIds.Count > 0
                || answer.rewardDelivery.Equals("mail", StringComparison.OrdinalIgnoreCase);
        string asked = request.internalProductId,
            product = answer.internalProductId.Length > 0 ? answer.internalProductId : asked;
        if (isByMail)
            MailService.OnMailWriteSignal(answer.rewardMailIds, mailboxChanged: true);
        else
            await TakeBalances(answer);

        bool isGemPack = IAPManager.IsShineCrystalFixedTierInternalProductId(asked),
            isFirst = isGemPack && TakeFirst(asked);
        if (kind == FirebaseIapVerifyKind.General && !isByMail)
            PurchaseRewards
                .ReadAfter(asked, isGemPack, answer.appliedEquipmentRewards.Count > 0)
                .Watch("reading after a purchase");
        ReadShop(product, kind, isGemPack);

        string pass = "";
        if (
            kind == FirebaseIapVerifyKind.BattlePass
            && !PassPurchases.TryResolveGrantedBattlePassId(answer.appliedEntitlements, out pass)
        )
        {
            Log.Warning($"[store] {product} opened no single pass: {string.Join(", ", answer.appliedEntitlements)}");
            return StoreMessages.NoSinglePass;
        }
        iap.Store.Confirm(order);
        if (isNew)
            Sfx.Play(SfxId.UI_Shop_InAppPurchase);
        PurchaseReports.Tell(answer, kind, request, pass, iap.Shelf.Find(product));
        if (kind == FirebaseIapVerifyKind.BattlePass)
        {
            iap.Passes.Forget();
            StoreNews.Now.TellPass(pass);
        }
        if (isNew)
        {
            TellNew(answer, kind, product, isFirst, isByMail);
            LimitedPackageCampService.NotifyCommerceStateChanged(account);
        }
        return null;
    }

    /// <summary>Reads how many are left of a limited package, and whether it is still offered.</summary>
    public async Task ReadLimited(string product)
    {
        await ShopManager.Instance.RefreshPackagePurchaseAvailabilityAsync(forceNewRequest: true);
        await iap.ReloadPackageCatalogAsync(forceRefresh: true);
        iap.Orders.Released();
        Log.Info($"[store] {product} can be looked at again");
    }

    void ReadShop(string product, FirebaseIapVerifyKind kind, bool isGemPack)
    {
        if (kind != FirebaseIapVerifyKind.Membership)
            ReadLeft(product);
        // A package may hold a membership, too.
        bool isPackage = kind == FirebaseIapVerifyKind.General && !isGemPack;
        if (isPackage || kind == FirebaseIapVerifyKind.Membership)
            ShopManager.Instance.SyncMembershipFromCloudAsync(force: true).Watch("reading the memberships");
    }

    /// <summary>Whether a pack of gems is bought for the first time, and notes that it was bought.</summary>
    static bool TakeFirst(string gems)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        bool isFirst = !save.IsShineCrystalFirstPurchaseTierAlreadyGranted(gems);
        save.MarkShineCrystalFirstPurchaseTierGranted(gems, save: true);
        return isFirst;
    }

    static async Task TakeBalances(IapVerifyPurchaseResponse answer)
    {
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        if (answer.balances.Count > 0)
            purse.ApplyBalancesSnapshotFromServer(
                answer
                    .balances.Where(static entry => entry.currency.Length > 0)
                    .GroupBy(static entry => entry.currency)
                    .ToDictionary(static entries => entries.Key, static entries => entries.Last().amount)
            );
        else
            await purse.SyncBalancesAsync(silent: false);
    }

    void ReadLeft(string product)
    {
        ShopManager shop = ShopManager.Instance;
        string category = iap.Catalog.Find(product)?.Category ?? "";
        bool isPickup = PickupPackagePolicy.IsPickup(category);
        // How many are left of a limited package is read once the order is confirmed.
        if (!isPickup && IAPManager.IsLimitedPackageCategory(category))
            return;
        if (isPickup)
            iap.Orders.AwaitPeriods(product, shop.PackagePurchaseAvailabilityRequestGeneration + 1);
        shop.RefreshPackagePurchaseAvailabilityAsync(forceNewRequest: true)
            .Watch("reading what is left of the packages");
    }

    static void TellNew(
        IapVerifyPurchaseResponse answer,
        FirebaseIapVerifyKind kind,
        string product,
        bool isFirst,
        bool isByMail
    )
    {
        if (kind == FirebaseIapVerifyKind.Membership)
        {
            StoreNews.Now.TellMembership(product);
            MembershipLetters.Ensure().Watch("the letters of the day");
        }
        if (kind != FirebaseIapVerifyKind.BattlePass && !isByMail)
            PurchaseRewards.Show(product, isFirst, answer.appliedEquipmentRewards).Watch("showing what was bought");
    }
}
