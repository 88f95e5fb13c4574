using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// A purchase that was paid or soon will be. It stores what the player was promised, since the offer may change before
/// it is delivered.
/// </summary>
sealed class StoreOrder
{
    const int MarkLength = 16;

    public string id = "";

    /// <summary>The id by which the game refers to the payment.</summary>
    public string token = "";
    public string product = "";

    /// <summary>The key of the request that placed the order.</summary>
    public string key = "";

    public List<Gift> gifts = [];
    public string membership = "";
    public string pass = "";

    /// <summary>
    /// When it is paid, in milliseconds since 1970. This may be in the future, since some payments take time.
    /// </summary>
    public long paidAtMs;

    /// <summary>
    /// When it was delivered, and when the game confirmed that, in milliseconds since 1970; 0 for not yet.
    /// </summary>
    public long grantedAtMs,
        confirmedAtMs;

    public bool IsOpen => confirmedAtMs == 0;

    /// <summary>
    /// Whether the order is paid. A payment that seems to take longer than any can was begun while the host's clock was
    /// ahead, and counts as paid.
    /// </summary>
    public bool IsPaid(Account account) =>
        paidAtMs <= account.NowMs || paidAtMs > account.NowMs + account.Economy.store.laterSeconds * 1000L;

    public static string MakeToken(Account account) =>
        $"{MarkOf(account)}.{RandomNumberGenerator.GetHexString(32, lowercase: true)}";

    /// <summary>
    /// Whether this is the token of another account's payment. It is only used for the error message, so an invented
    /// token gains nothing.
    /// </summary>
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

    /// <summary>Writes the receipt in the form that app stores use, with JSON texts inside each other.</summary>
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
