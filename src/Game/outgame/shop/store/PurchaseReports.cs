using OutGame.Analytics;

namespace OutGame.IAP;

/// <summary>Writes down what was bought, once for each order.</summary>
static class PurchaseReports
{
    const string LimitedPackages = "limited_package_";

    /// <param name="pass">Empty for anything but a pass.</param>
    /// <param name="sold">As the store has it; null when it no longer does.</param>
    public static void Tell(IapVerifyPurchaseResponse answer, FirebaseIapVerifyKind kind, IapVerifyPurchaseRequest asked, string pass, StoreProduct? sold)
    {
        if (answer is not { status: "granted", verifyStub: false } || AnalyticsEventManager.InstanceOrNone is not { } journal) return;
        string product = First(answer.internalProductId, asked.internalProductId), store = First(answer.storeProductId, asked.storeProductId), payment = First(answer.ledgerId, asked.idempotencyKey);
        if (AnalyticsPurchaseMilestoneCatalog.TryResolve(product, out string milestone)) journal.LogMirroredEvent(milestone, Milestone(product, $"{kind}".ToLowerInvariant(), store, payment, pass));
        if (sold is { Price: > 0 } && !string.IsNullOrWhiteSpace(sold.Currency)) journal.LogEvent(AnalyticsEvent.IapPurchaseVerified, Sale(product, $"{kind}", store, payment, (double)sold.Price, sold.Currency.Trim().ToUpperInvariant()));
    }

    static AnalyticsParam[] Milestone(string product, string kind, string store, string payment, string pass)
    {
        List<AnalyticsParam> told = [AnalyticsParam.Of("internal_product_id", product), AnalyticsParam.Of("product_type", kind)];
        if (store.Length > 0) told.Add(AnalyticsParam.Of("store_product_id", store));
        if (payment.Length > 0) told.Add(AnalyticsParam.Of("transaction_id", payment));
        if (pass.Length > 0) told.Add(AnalyticsParam.Of("pass_id", pass));
        return [.. told];
    }

    static AnalyticsParam[] Sale(string product, string kind, string store, string payment, double price, string currency)
    {
        List<AnalyticsParam> told =
        [
            AnalyticsParam.Of("value", price), AnalyticsParam.Of("currency", currency), AnalyticsParam.Of("transaction_id", payment), AnalyticsParam.Of("item_id", product),
            AnalyticsParam.Of("store_product_id", store), AnalyticsParam.Of("product_type", kind), AnalyticsParam.Of("price_value", price), AnalyticsParam.Of("price_currency", currency),
        ];
        if (product.StartsWith(LimitedPackages, StringComparison.Ordinal))
        {
            LimitedPackageCampService.TryGetLastOpenInfo(product, out string source, out string trigger);
            told.AddRange([AnalyticsParam.Of("offer_id", product), AnalyticsParam.Of("exposure_type", LimitedPackageCampService.Own.Reports.Exposure(product)), AnalyticsParam.Of("channel", source), AnalyticsParam.Of("revival_trigger", trigger)]);
        }
        return [.. told];
    }

    static string First(string told, string otherwise) => (string.IsNullOrWhiteSpace(told) ? otherwise : told).Trim();
}
