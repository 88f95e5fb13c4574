/*
 * Turns an order that PurchaseGrant has just confirmed into up to three reports. Tell first
 * settles names and payment id in a Purchase, from which the other methods build their fields, so
 * that the reports agree. The milestone needs no price, but the sale and the order sent through
 * AirbridgeEventMirror go out only when the store still names a price and a currency. Limited
 * packages add details of their offer, read from LimitedPackageCampService at the time of the
 * report.
 */
using Engine;
using OutGame.Analytics;
using OutGame.Auth;

namespace OutGame.IAP;

/// <summary>
/// Reports each order once: to the game's own statistics, and to the service that knows which advertisement a player
/// came from.
/// </summary>
static class PurchaseReports
{
    const string Ordered = AirbridgeEventMirror.ReservedNames + "ecommerce.order.completed";

    /// <param name="pass">The pass that was bought; empty for anything else.</param>
    /// <param name="sold">The product in the store; null when it is no longer there.</param>
    public static void Tell(GivenOrder order, string pass, StoreProduct? sold)
    {
        // Nothing here remembers what was reported. Only IsNew keeps an order that the store names
        // again from being counted twice.
        if (!order.IsNew || order.Answer.verifyStub)
            return;
        // The server's answer goes before the request, as some answers leave names out. The ledger
        // id, or else the request's idempotency key, names the payment in all reports.
        var bought = new Purchase(
            order.Product.Trim(),
            First(order.Answer.storeProductId, order.Request.storeProductId),
            $"{order.Kind}",
            First(order.Answer.ledgerId, order.Request.idempotencyKey)
        );
        AnalyticsEventManager journal = AnalyticsEventManager.Instance;
        // Stands before the check of the price, so a milestone is reported even when the store no
        // longer lists the product.
        if (AnalyticsPurchaseMilestoneCatalog.TryResolve(bought.Product, out string milestone))
            journal.LogMirroredEvent(milestone, Milestone(bought, pass));
        if (sold is not { Price: > 0 } || string.IsNullOrWhiteSpace(sold.Currency))
            return;
        double price = (double)sold.Price;
        journal.LogEvent(
            AnalyticsEvent.IapPurchaseVerified,
            Sale(bought, price, sold.Currency.Trim().ToUpperInvariant())
        );
        AirbridgeEventMirror.Track(Ordered, Order(bought), Payment(bought, price, sold.Currency));
    }

    /// <summary>
    /// Writes the kind in lower case, while Sale and Order keep the spelling of the enum. An empty
    /// store id or pass is left out, not sent as an empty text.
    /// </summary>
    static AnalyticsParam[] Milestone(Purchase bought, string pass)
    {
        List<AnalyticsParam> told =
        [
            AnalyticsParam.Of("internal_product_id", bought.Product),
            AnalyticsParam.Of("product_type", bought.Kind.ToLowerInvariant()),
        ];
        if (bought.StoreProduct.Length > 0)
            told.Add(AnalyticsParam.Of("store_product_id", bought.StoreProduct));
        told.Add(AnalyticsParam.Of("transaction_id", bought.PaymentId));
        if (pass.Length > 0)
            told.Add(AnalyticsParam.Of("pass_id", pass));
        return [.. told];
    }

    static AnalyticsParam[] Sale(Purchase bought, double price, string currency)
    {
        // The amount and its currency go out under two pairs of names, which must stay equal.
        List<AnalyticsParam> told =
        [
            AnalyticsParam.Of("value", price),
            AnalyticsParam.Of("currency", currency),
            AnalyticsParam.Of("transaction_id", bought.PaymentId),
            AnalyticsParam.Of("item_id", bought.Product),
            AnalyticsParam.Of("store_product_id", bought.StoreProduct),
            AnalyticsParam.Of("product_type", bought.Kind),
            AnalyticsParam.Of("price_value", price),
            AnalyticsParam.Of("price_currency", currency),
        ];
        if (bought.IsLimited)
        {
            // Source and trigger are sent here just as they come, while Order leaves out empty
            // ones.
            LimitedPackageCampService.TryGetLastOpenInfo(bought.Product, out string source, out string trigger);
            told.AddRange([
                AnalyticsParam.Of("offer_id", bought.Product),
                AnalyticsParam.Of("exposure_type", LimitedPackageCampService.Own.Reports.Exposure(bought.Product)),
                AnalyticsParam.Of("channel", source),
                AnalyticsParam.Of("revival_trigger", trigger),
            ]);
        }
        return [.. told];
    }

    /// <summary>
    /// An order counts as one piece, so the total and the price of the single product are the same
    /// number. A change to the quantity must keep both in step.
    /// </summary>
    static Dictionary<string, object> Payment(Purchase bought, double price, string currency) =>
        new()
        {
            ["value"] = price,
            ["currency"] = currency,
            ["transactionID"] = bought.PaymentId,
            ["inAppPurchased"] = true,
            ["totalQuantity"] = 1,
            ["products"] = new List<Dictionary<string, object>>
            {
                new()
                {
                    // The store's id may be empty, and then the game's own id names the product.
                    ["productID"] = bought.StoreProduct.Length > 0 ? bought.StoreProduct : bought.Product,
                    ["price"] = price,
                    ["quantity"] = 1,
                    ["currency"] = currency,
                },
            },
        };

    static List<AnalyticsParam> Order(Purchase bought)
    {
        List<AnalyticsParam> told =
        [
            AnalyticsParam.Of("internal_product_id", bought.Product),
            AnalyticsParam.Of("store_product_id", bought.StoreProduct),
            AnalyticsParam.Of("product_type", bought.Kind),
            AnalyticsParam.Of("sales_schema_version", "iap_sales_v1"),
            AnalyticsParam.Of("app_version", Application.Version),
        ];
        // Left out until the channel is resolved, so that no unsettled channel gets into the
        // statistics.
        if (ReleaseChannelContext.IsResolved)
            told.Add(AnalyticsParam.Of("release_channel", ReleaseChannelContext.Channel));
        told.Add(AnalyticsParam.Of("run_number", SaveLoadDataManager.Instance.Local.runCount));
        if (!bought.IsLimited)
            return told;
        told.Add(AnalyticsParam.Of("offer_id", bought.Product));
        if (LimitedPackageCampService.TryGetOfferState(bought.Product, out IapLimitedOfferStateFb? offer))
        {
            int revivals = Math.Max(0, offer.RevivalCount);
            // The window counts from 1: no revival gives 1, two revivals give 3. A negative count
            // was raised to 0 above and also gives 1. The count is capped one below int.MaxValue
            // before 1 is added, so the sum can't overflow.
            told.AddRange([
                AnalyticsParam.Of("exposure_type", LimitedPackageCampService.Own.Reports.Exposure(bought.Product)),
                AnalyticsParam.Of("offer_window_index", Math.Min(revivals, int.MaxValue - 1) + 1),
                AnalyticsParam.Of("revival_count", revivals),
            ]);
        }
        // Asked for even when no state of the offer was found, since the two don't depend on each
        // other.
        LimitedPackageCampService.TryGetLastOpenInfo(bought.Product, out string source, out string trigger);
        if (source.Length > 0)
            told.Add(AnalyticsParam.Of("open_source", source));
        if (trigger.Length > 0)
            told.Add(AnalyticsParam.Of("revival_trigger", trigger));
        return told;
    }

    /// <summary>
    /// A text of mere spaces counts as missing: " " and " a1 " give "a1". The second text may be
    /// empty itself, which is why StoreProduct can be empty.
    /// </summary>
    static string First(string told, string otherwise) => (string.IsNullOrWhiteSpace(told) ? otherwise : told).Trim();

    /// <param name="StoreProduct">The store's name of the product. Empty when nobody has told it.</param>
    /// <param name="PaymentId">Tells this payment from all others.</param>
    sealed record Purchase(string Product, string StoreProduct, string Kind, string PaymentId)
    {
        /// <summary>
        /// Decides whether Sale and Order add the fields of an offer. The prefix is compared with
        /// case, and Tell has trimmed the product, so a leading space can't hide it.
        /// </summary>
        public bool IsLimited =>
            Product.StartsWith(AnalyticsPurchaseMilestoneCatalog.LimitedPackages, StringComparison.Ordinal);
    }
}
