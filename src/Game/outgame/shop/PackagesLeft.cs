using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>How often each package may still be bought, as the server last told it.</summary>
public sealed class PackagesLeft : IShopPart
{
    readonly Dictionary<string, PackagePurchaseAvailabilityState> _states = new(StringComparer.Ordinal);
    Task<bool>? _reading;
    (long Seconds, double At) _serverTime;

    /// <summary>Raised for each new answer, and when everything was forgotten.</summary>
    public event Action? Changed;

    /// <summary>How often the server was asked. Only the answer to the newest question counts.</summary>
    public int Questions { get; private set; }

    /// <summary>The server's time in seconds since 1970; null until it has said it.</summary>
    public long? ServerNow =>
        _serverTime.Seconds > 0
            ? _serverTime.Seconds + (long)(Game.Current.Clock.SinceStart.TotalSeconds - _serverTime.At)
            : null;

    public PackagePurchaseAvailabilityState? Find(string product) => _states.GetValueOrDefault(product);

    /// <summary>
    /// Whether a package can be bought. True as long as nobody knows better, since the server has the last word.
    /// </summary>
    public bool CanBuy(string product) => Find(product) is not { CanPurchase: false };

    Task IShopPart.ReadForCamp(bool isForced) => Read(isForced);

    /// <param name="isForced">
    /// True when only a new question will do: one that is under way may not know yet of what was just bought.
    /// </param>
    /// <returns>Whether an answer came that counts.</returns>
    public Task<bool> Read(bool isForced = false) =>
        !isForced && _reading is { IsCompleted: false } running ? running : _reading = Ask();

    /// <summary>
    /// Forgets everything, since another account or channel comes. Answers that are still on their way don't count.
    /// </summary>
    public void Forget()
    {
        _reading = null;
        Questions++;
        _serverTime = default;
        _states.Clear();
        Changed.Tell("shop");
    }

    async Task<bool> Ask()
    {
        int question = ++Questions;
        var asked = new IapPackagePurchaseAvailabilityRequest
        {
            releaseChannel = ReleaseChannelContext.Channel,
            appVersion = Application.Version,
        };
        ServerAnswer<IapPackagePurchaseAvailabilityResponse> told = await BackendClient.Ask(
            BackendClients.Iap.GetPackagePurchaseAvailabilityAsync(asked, CancellationToken.None)
        );
        if (told.Granted is not { } answer || question != Questions)
            return false;
        // An answer without a time is empty. That doesn't mean that every package may be bought.
        if (
            !DateTimeOffset.TryParse(
                answer.ServerTimeUtc,
                CultureInfo.InvariantCulture,
                DateTimeStyles.AssumeUniversal,
                out DateTimeOffset time
            )
        )
            return false;
        Take(answer, time);
        IAPManager.NotifyPackagePurchaseStateRefreshed();
        return true;
    }

    void Take(IapPackagePurchaseAvailabilityResponse answer, DateTimeOffset time)
    {
        _serverTime = (time.ToUnixTimeSeconds(), Game.Current.Clock.SinceStart.TotalSeconds);
        _states.Clear();
        foreach (IapPackagePurchaseAvailabilityEntryFb entry in answer.Products)
            if (!string.IsNullOrWhiteSpace(entry.ProductId))
                _states[entry.ProductId] = new()
                {
                    ProductId = entry.ProductId,
                    CanPurchase = entry.CanPurchase,
                    NextEligibleAt = entry.NextEligibleAt,
                    PurchasedCount = entry.PurchasedCount,
                    LimitCount = entry.LimitCount,
                    Pickups = entry.Pickups,
                };
        Changed.Tell("shop");
    }
}
