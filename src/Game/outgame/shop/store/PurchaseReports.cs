using Engine;
using OutGame.Analytics;
using OutGame.Auth;

namespace OutGame.IAP;

/// <summary>
/// Writes down what was bought, once for each order, and tells it to whoever asks where players come from.
/// </summary>
static class PurchaseReports
{
    const string Ordered = AirbridgeEventMirror.ReservedNames + "ecommerce.order.completed";

    /// <param name="pass">The pass that was bought; empty for anything else.</param>
    /// <param name="sold">The product in the store; null when it is no longer there.</param>
    public static void Tell(
        IapVerifyPurchaseResponse answer,
        FirebaseIapVerifyKind kind,
        IapVerifyPurchaseRequest asked,
        string pass,
        StoreProduct? sold
    )
    {
        if (answer is not { status: "granted", verifyStub: false })
            return;
        string product = First(answer.internalProductId, asked.internalProductId),
            store = First(answer.storeProductId, asked.storeProductId),
            payment = First(answer.ledgerId, asked.idempotencyKey);
        AnalyticsEventManager journal = AnalyticsEventManager.Instance;
        if (AnalyticsPurchaseMilestoneCatalog.TryResolve(product, out string milestone))
            journal.LogMirroredEvent(milestone, Milestone(product, $"{kind}".ToLowerInvariant(), store, payment, pass));
        if (sold is not { Price: > 0 } || string.IsNullOrWhiteSpace(sold.Currency))
            return;
        double price = (double)sold.Price;
        journal.LogEvent(
            AnalyticsEvent.IapPurchaseVerified,
            Sale(product, $"{kind}", store, payment, price, sold.Currency.Trim().ToUpperInvariant())
        );
        AirbridgeEventMirror.Track(
            Ordered,
            Order(product, $"{kind}", store),
            Payment(store.Length > 0 ? store : product, payment, price, sold.Currency)
        );
    }

    static AnalyticsParam[] Milestone(string product, string kind, string store, string payment, string pass)
    {
        List<AnalyticsParam> told =
        [
            AnalyticsParam.Of("internal_product_id", product),
            AnalyticsParam.Of("product_type", kind),
        ];
        if (store.Length > 0)
            told.Add(AnalyticsParam.Of("store_product_id", store));
        if (payment.Length > 0)
            told.Add(AnalyticsParam.Of("transaction_id", payment));
        if (pass.Length > 0)
            told.Add(AnalyticsParam.Of("pass_id", pass));
        return [.. told];
    }

    static AnalyticsParam[] Sale(
        string product,
        string kind,
        string store,
        string payment,
        double price,
        string currency
    )
    {
        List<AnalyticsParam> told =
        [
            AnalyticsParam.Of("value", price),
            AnalyticsParam.Of("currency", currency),
            AnalyticsParam.Of("transaction_id", payment),
            AnalyticsParam.Of("item_id", product),
            AnalyticsParam.Of("store_product_id", store),
            AnalyticsParam.Of("product_type", kind),
            AnalyticsParam.Of("price_value", price),
            AnalyticsParam.Of("price_currency", currency),
        ];
        if (product.StartsWith(AnalyticsPurchaseMilestoneCatalog.LimitedPackages, StringComparison.Ordinal))
        {
            LimitedPackageCampService.TryGetLastOpenInfo(product, out string source, out string trigger);
            told.AddRange([
                AnalyticsParam.Of("offer_id", product),
                AnalyticsParam.Of("exposure_type", LimitedPackageCampService.Own.Reports.Exposure(product)),
                AnalyticsParam.Of("channel", source),
                AnalyticsParam.Of("revival_trigger", trigger),
            ]);
        }
        return [.. told];
    }

    static Dictionary<string, object> Payment(string product, string payment, double price, string currency) =>
        new()
        {
            ["value"] = price,
            ["currency"] = currency,
            ["transactionID"] = payment,
            ["inAppPurchased"] = true,
            ["totalQuantity"] = 1,
            ["products"] = new List<Dictionary<string, object>>
            {
                new()
                {
                    ["productID"] = product,
                    ["price"] = price,
                    ["quantity"] = 1,
                    ["currency"] = currency,
                },
            },
        };

    static List<AnalyticsParam> Order(string product, string kind, string store)
    {
        List<AnalyticsParam> told =
        [
            AnalyticsParam.Of("internal_product_id", product),
            AnalyticsParam.Of("store_product_id", store),
            AnalyticsParam.Of("product_type", kind),
            AnalyticsParam.Of("sales_schema_version", "iap_sales_v1"),
            AnalyticsParam.Of("app_version", Application.Version),
        ];
        if (ReleaseChannelContext.IsResolved)
            told.Add(AnalyticsParam.Of("release_channel", ReleaseChannelContext.Channel));
        told.Add(AnalyticsParam.Of("run_number", SaveLoadDataManager.Instance.Local.runCount));
        if (!product.StartsWith(AnalyticsPurchaseMilestoneCatalog.LimitedPackages, StringComparison.Ordinal))
            return told;
        told.Add(AnalyticsParam.Of("offer_id", product));
        if (LimitedPackageCampService.TryGetOfferState(product, out IapLimitedOfferStateFb? offer))
        {
            int revivals = Math.Max(0, offer.RevivalCount);
            told.AddRange([
                AnalyticsParam.Of("exposure_type", LimitedPackageCampService.Own.Reports.Exposure(product)),
                AnalyticsParam.Of("offer_window_index", Math.Min(revivals, int.MaxValue - 1) + 1),
                AnalyticsParam.Of("revival_count", revivals),
            ]);
        }
        LimitedPackageCampService.TryGetLastOpenInfo(product, out string source, out string trigger);
        if (source.Length > 0)
            told.Add(AnalyticsParam.Of("open_source", source));
        if (trigger.Length > 0)
            told.Add(AnalyticsParam.Of("revival_trigger", trigger));
        return told;
    }

    static string First(string told, string otherwise) => (string.IsNullOrWhiteSpace(told) ? otherwise : told).Trim();
}
