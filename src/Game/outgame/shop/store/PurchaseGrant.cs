using Audio.SFX;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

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
    /// <param name="asked">When the server was asked.</param>
    public async Task<string?> Take(GivenOrder bought, ReadTicket asked)
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        IapVerifyPurchaseResponse answer = bought.Answer;
        if (bought.IsByMail)
            MailService.OnMailWriteSignal(answer.rewardMailIds, mailboxChanged: true);
        else
            await TakeBalances(answer, asked);
        bool isFirst = TakeFirst(bought.Request.internalProductId);
        bool isPackage = bought.Kind == FirebaseIapVerifyKind.General && FixedProducts.Find(bought.Product) is null;
        // Only the list of packages says what was in one, and its answer may have been lost. Nothing else waits for it.
        if (isPackage && !iap.Catalog.IsRead)
            await iap.ReloadPackageCatalogAsync(forceRefresh: false);
        List<RewardPopup.RewardItemData> goods = bought.IsByMail
            ? []
            : PurchaseRewards.List(bought.Product, isFirst, answer.appliedEquipmentRewards);
        if (goods.Exists(static one => one.itemType != ItemIDType.StarGem))
            SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();
        BackendClient.Ask(ReadAnew()).Watch("reading after a purchase");

        // This device remembers only the last pass that was wanted, but the server knows what each order is for.
        if (PassPurchases.TryResolveGrantedBattlePassId(answer.appliedEntitlements, out string pass))
            bought = bought with { Kind = FirebaseIapVerifyKind.BattlePass };
        else if (bought.Kind == FirebaseIapVerifyKind.BattlePass)
        {
            Log.Warning(
                $"[store] {bought.Product} opened no single pass: {string.Join(", ", answer.appliedEntitlements)}"
            );
            return StoreMessages.NoSinglePass;
        }
        iap.Store.Confirm(bought.Order);
        if (bought.IsNew)
            Sfx.Play(SfxId.UI_Shop_InAppPurchase);
        PurchaseReports.Tell(bought, pass, iap.Shelf.Find(bought.Product));
        if (bought.Kind == FirebaseIapVerifyKind.BattlePass)
        {
            iap.Passes.Forget(bought.Product);
            StoreNews.Now.TellPass(pass);
        }
        if (bought.IsNew)
        {
            TellNew(bought, goods);
            LimitedPackageCampService.NotifyCommerceStateChanged(account);
        }
        return null;
    }

    /// <summary>
    /// Reads all that a purchase can change, whatever was bought: a package may hold anything. What is left of it is
    /// read once the order is confirmed, by <see cref="OrderDesk"/>.
    /// </summary>
    static Task ReadAnew() =>
        Task.WhenAll(
            KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true),
            // Fragments of heroes lie in the inventory, too.
            PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true),
            EquipmentManager.Instance.Read(),
            UserCurrencyManager.Instance.Keys.Read(),
            ShopManager.Instance.Members.Read(force: true)
        );

    /// <summary>
    /// Whether a pack of gems is bought for the first time, and notes that it was bought. Without meaning for other
    /// goods.
    /// </summary>
    static bool TakeFirst(string gems)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        bool isFirst = !save.IsShineCrystalFirstPurchaseTierAlreadyGranted(gems);
        save.MarkShineCrystalFirstPurchaseTierGranted(gems, save: true);
        return isFirst;
    }

    static Task TakeBalances(IapVerifyPurchaseResponse answer, ReadTicket asked)
    {
        CurrencyPurse purse = UserCurrencyManager.Instance.Currencies;
        if (answer.balances.Count == 0)
            return purse.Read(showLoading: true);
        var told = new WalletMutateCurrencyResponse
        {
            idempotent = answer.idempotent,
            entries = answer.balances.ConvertAll(static entry => new WalletBalanceEntry
            {
                currency = entry.currency,
                amount = entry.amount,
            }),
        };
        return purse.TakeChange(told, asked);
    }

    static void TellNew(GivenOrder bought, List<RewardPopup.RewardItemData> goods)
    {
        if (bought.Kind == FirebaseIapVerifyKind.Membership)
        {
            ShopManager.Instance.Members.Buy(bought.Product);
            StoreNews.Now.TellMembership(bought.Product);
            MembershipLetters.Ensure().Watch("the letters of the day");
        }
        if (bought.Kind != FirebaseIapVerifyKind.BattlePass && !bought.IsByMail)
            PurchaseRewards.Show(goods).Watch("showing what was bought");
    }
}

/// <summary>An order whose goods the server has given, just now or before.</summary>
/// <param name="IsNew">False for an order that the player has been told of before.</param>
sealed record GivenOrder(
    StoreOrder Order,
    FirebaseIapVerifyKind Kind,
    IapVerifyPurchaseRequest Request,
    IapVerifyPurchaseResponse Answer,
    bool IsNew
)
{
    /// <summary>The product that the server has given. Some answers leave it out.</summary>
    public string Product => Answer.internalProductId.Length > 0 ? Answer.internalProductId : Request.internalProductId;

    public bool IsByMail =>
        Answer.rewardMailIds.Count > 0 || Answer.rewardDelivery.Equals("mail", StringComparison.OrdinalIgnoreCase);
}
