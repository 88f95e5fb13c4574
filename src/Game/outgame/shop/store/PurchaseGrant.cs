using Audio.SFX;
using Engine;
using OutGame.Auth;

namespace OutGame.IAP;

/// <summary>
/// Takes over what our server has given for an order, and then confirms the order to the store. If the game is killed
/// in between, the store names the order again. The server then answers that it was given before, and nothing is shown
/// a second time.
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
        var bought = new Purchase(answer, kind, request.internalProductId);
        if (bought.IsByMail)
            MailService.OnMailWriteSignal(answer.rewardMailIds, mailboxChanged: true);
        else
            await TakeBalances(answer);
        bool isFirst = bought.IsGemPack && TakeFirst(bought.Asked);
        ReadAnew(bought);

        string pass = "";
        if (
            kind == FirebaseIapVerifyKind.BattlePass
            && !PassPurchases.TryResolveGrantedBattlePassId(answer.appliedEntitlements, out pass)
        )
        {
            Log.Warning(
                $"[store] {bought.Product} opened no single pass: {string.Join(", ", answer.appliedEntitlements)}"
            );
            return StoreMessages.NoSinglePass;
        }
        iap.Store.Confirm(order);
        if (bought.IsNew)
            Sfx.Play(SfxId.UI_Shop_InAppPurchase);
        PurchaseReports.Tell(answer, kind, request, pass, iap.Shelf.Find(bought.Product));
        if (kind == FirebaseIapVerifyKind.BattlePass)
        {
            iap.Passes.Forget();
            StoreNews.Now.TellPass(pass);
        }
        if (bought.IsNew)
        {
            TellNew(bought, isFirst);
            LimitedPackageCampService.NotifyCommerceStateChanged(account);
        }
        return null;
    }

    /// <summary>Reads how many are left of a limited package, and whether it is still offered.</summary>
    public async Task ReadLimited(string product)
    {
        await ShopManager.Instance.Packages.Read(isForced: true);
        await iap.ReloadPackageCatalogAsync(forceRefresh: true);
        // Also without an answer, or the package could not be bought again.
        iap.Orders.Released();
        Log.Info($"[store] {product} can be looked at again");
    }

    /// <summary>Reads whatever the purchase may have changed, while the game goes on.</summary>
    void ReadAnew(Purchase bought)
    {
        bool isGeneral = bought.Kind == FirebaseIapVerifyKind.General,
            isMembership = bought.Kind == FirebaseIapVerifyKind.Membership;
        if (isGeneral && !bought.IsByMail)
            PurchaseRewards
                .ReadAfter(bought.Asked, bought.IsGemPack, bought.Answer.appliedEquipmentRewards.Count > 0)
                .Watch("reading after a purchase");
        if (!isMembership)
            ReadLeft(bought.Product);
        // A package may hold a membership, too.
        if (isMembership || isGeneral && !bought.IsGemPack)
            ShopManager.Instance.Members.Read(force: true).Watch("reading the memberships");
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
            purse.Currencies.TakeExact(
                answer
                    .balances.Where(static entry => entry.currency.Length > 0)
                    .GroupBy(static entry => entry.currency)
                    .ToDictionary(static entries => entries.Key, static entries => entries.Last().amount)
            );
        else
            await purse.Currencies.Read(showLoading: true);
    }

    void ReadLeft(string product)
    {
        ShopManager shop = ShopManager.Instance;
        string category = iap.Catalog.Find(product)?.Category ?? "";
        // How many are left of a limited package is read once the order is confirmed.
        if (IAPManager.IsLimitedPackageCategory(category))
            return;
        if (PickupPackagePolicy.IsPickup(category))
            iap.Orders.AwaitPeriods(product, shop.Packages.Questions + 1);
        shop.Packages.Read(isForced: true).Watch("reading what is left of the packages");
    }

    static void TellNew(Purchase bought, bool isFirst)
    {
        if (bought.Kind == FirebaseIapVerifyKind.Membership)
        {
            StoreNews.Now.TellMembership(bought.Product);
            MembershipLetters.Ensure().Watch("the letters of the day");
        }
        if (bought.Kind != FirebaseIapVerifyKind.BattlePass && !bought.IsByMail)
            PurchaseRewards
                .Show(bought.Product, isFirst, bought.Answer.appliedEquipmentRewards)
                .Watch("showing what was bought");
    }

    /// <param name="Asked">The product that the game has asked for.</param>
    sealed record Purchase(IapVerifyPurchaseResponse Answer, FirebaseIapVerifyKind Kind, string Asked)
    {
        /// <summary>The product that the server has given. Some answers leave it out.</summary>
        public string Product => Answer.internalProductId.Length > 0 ? Answer.internalProductId : Asked;

        /// <summary>False for an order that was given before, and is only told again.</summary>
        public bool IsNew => Answer.status == "granted";
        public bool IsByMail =>
            Answer.rewardMailIds.Count > 0 || Answer.rewardDelivery.Equals("mail", StringComparison.OrdinalIgnoreCase);
        public bool IsGemPack => IAPManager.IsShineCrystalFixedTierInternalProductId(Asked);
    }
}
