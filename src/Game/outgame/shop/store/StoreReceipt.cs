using System.Security.Cryptography;
using System.Text;
using Engine;

namespace OutGame.IAP;

/// <summary>
/// What a store's receipt tells. It is JSON inside JSON inside JSON; a part that can't be read is left empty.
/// </summary>
sealed class StoreReceipt
{
    const string TestToken = "TestToken_",
        TestOrder = "TestOrder_";

    StoreReceipt(string text)
    {
        if (text.Length == 0 || Read<Outer>(text) is not { } outer)
            return;
        Inner? inner = outer.Payload.Length > 0 ? Read<Inner>(outer.Payload) : null;
        Data = inner is { json.Length: > 0 } ? Read<Purchase>(inner.json) ?? new() : new();
        IsOfTestStore = outer.Store switch
        {
            "FakeStore" => true,
            "GooglePlay" or "AppleAppStore" => inner?.signature == "FakeSignature"
                || Data.purchaseToken.StartsWith(TestToken, StringComparison.Ordinal)
                || Data.orderId.StartsWith(TestOrder, StringComparison.Ordinal),
            _ => false,
        };
    }

    public Purchase Data { get; } = new();

    /// <summary>A test store has written it, so nothing was paid.</summary>
    public bool IsOfTestStore { get; }

    public static StoreReceipt Of(StoreOrder order) => new(order.Receipt);

    /// <summary>
    /// Made from the payment alone, so that each try sends the same key and the server gives the goods once.
    /// </summary>
    public static string KeyOf(string platform, string transactionKey)
    {
        byte[] payment = Encoding.UTF8.GetBytes(transactionKey);
        return $"unity_{platform}_{Convert.ToHexStringLower(SHA256.HashData(payment))}";
    }

    static T? Read<T>(string text)
        where T : class
    {
        try
        {
            return Game.Own<WireJson>().Read<T>(text);
        }
        catch (FormatException problem)
        {
            // The text itself isn't logged, since it says who has paid.
            Log.Warning($"[store] a part of a receipt can't be read: {problem.GetType().Name}");
            return null;
        }
    }

    public sealed class Purchase
    {
        public string orderId = "",
            packageName = "",
            productId = "",
            purchaseToken = "";
    }

    sealed class Outer
    {
        public string Store = "",
            Payload = "";
    }

    sealed class Inner
    {
        public string json = "",
            signature = "";
    }
}
