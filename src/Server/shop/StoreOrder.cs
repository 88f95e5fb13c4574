using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// A purchase that a player has paid for, or soon will. It remembers what he was promised: the offer may end before he
/// gets it.
/// </summary>
sealed class StoreOrder
{
    const int MarkLength = 16;

    public string id = "";

    /// <summary>The name by which the game and its server speak of this payment.</summary>
    public string token = "";
    public string product = "";

    /// <summary>The key of the request that placed the order.</summary>
    public string key = "";

    public List<Gift> gifts = [];
    public string membership = "";
    public string pass = "";

    /// <summary>In milliseconds since 1970. Some ways to pay take their time, so it may still lie ahead.</summary>
    public long paidAtMs;

    /// <summary>In milliseconds since 1970; 0 for not yet.</summary>
    public long grantedAtMs,
        confirmedAtMs;

    public bool IsOpen => confirmedAtMs == 0;

    /// <summary>
    /// Whether the order is paid. One whose payment takes longer than any can was placed while the clock was ahead.
    /// </summary>
    public bool IsPaid(Account account) =>
        paidAtMs <= account.NowMs || paidAtMs > account.NowMs + account.Economy.store.laterSeconds * 1000L;

    public static string MakeToken(Account account) =>
        $"{MarkOf(account)}.{RandomNumberGenerator.GetHexString(32, lowercase: true)}";

    /// <summary>Whether another account has paid. Who makes a token up gets no further by it.</summary>
    public static bool IsOfOther(Account account, string token) =>
        token.Split('.') is [{ Length: MarkLength } mark, { Length: 32 }] && mark != MarkOf(account);

    public StoreOrderFb Tell(Account account) =>
        new()
        {
            transactionId = token,
            productId = product,
            receipt = WriteReceipt(),
            secondsToPay = IsPaid(account) ? 0 : (int)Math.Ceiling((paidAtMs - account.NowMs) / 1000.0),
        };

    static string MarkOf(Account account) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes("store:" + account.Id)))[..MarkLength];

    /// <summary>Writes the receipt as stores do: a text in a text in a text.</summary>
    string WriteReceipt()
    {
        var json = new WireJson();
        string data = json.Write(
            new PurchaseData
            {
                orderId = id,
                purchaseToken = token,
                productId = product,
                purchaseTime = paidAtMs,
            }
        );
        return json.Write(
            new Receipt
            {
                Store = "GooglePlay",
                TransactionID = token,
                Payload = json.Write(new SignedData { json = data, signature = "trial" }),
            }
        );
    }

    sealed class Receipt
    {
        public string Store = "",
            TransactionID = "",
            Payload = "";
    }

    sealed class SignedData
    {
        public string json = "",
            signature = "";
    }

    sealed class PurchaseData
    {
        public string orderId = "",
            packageName = "game",
            productId = "",
            purchaseToken = "";
        public long purchaseTime;
    }
}
