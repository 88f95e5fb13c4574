using System.Globalization;
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>Which packages this player may still buy, as the server last told. Only the newest question counts.</summary>
public sealed class PackageAvailability
{
    readonly Dictionary<string, PackagePurchaseAvailabilityState> _products = [];
    Task<bool>? _asking;
    DateTimeOffset? _serverTime;
    TimeSpan _toldAt;

    /// <summary>Of the newest question.</summary>
    public int Question { get; private set; }

    public event Action? Changed;

    /// <param name="isNew">An answer that is on its way already isn't good enough.</param>
    /// <returns>Whether there was an answer, and it counts.</returns>
    public Task<bool> Read(bool isNew) => !isNew && _asking is { IsCompleted: false } ? _asking : _asking = Ask();

    /// <summary>Null for one that the server says nothing about.</summary>
    public PackagePurchaseAvailabilityState? Find(string? product) => product is null ? null : _products.GetValueOrDefault(product);

    /// <summary>Before anything is told, all are: the server looks again when something is paid.</summary>
    public bool CanBuy(string? product) => Find(product) is not { CanPurchase: false };

    /// <summary>In seconds since 1970; null while the server hasn't told it.</summary>
    public long? ServerNow => _serverTime is { } told ? (told + (Game.Current.Clock.SinceStart - _toldAt)).ToUnixTimeSeconds() : null;

    /// <summary>Another account or another release channel: answers on their way are for nobody.</summary>
    public void Forget()
    {
        Question++;
        (_asking, _serverTime) = (null, null);
        _products.Clear();
        Changed?.Invoke();
    }

    async Task<bool> Ask()
    {
        int question = ++Question;
        string channel = ReleaseChannelContext.Channel;
        IapPackagePurchaseAvailabilityResponse? told = await PurseCalls.Ask("GetPackagePurchaseAvailability",
            () => BackendClients.Iap.GetPackagePurchaseAvailabilityAsync(new() { releaseChannel = channel, appVersion = Application.Version }, CancellationToken.None), showLoading: false);
        // An answer without a time is none, and none doesn't mean that all may be bought.
        if (question != Question || channel != ReleaseChannelContext.Channel || !DateTimeOffset.TryParse(told?.ServerTimeUtc, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out DateTimeOffset time)) return false;
        (_serverTime, _toldAt) = (time, Game.Current.Clock.SinceStart);
        _products.Clear();
        foreach (IapPackagePurchaseAvailabilityEntryFb product in told.Products.Where(static product => !string.IsNullOrWhiteSpace(product.ProductId)))
            _products[product.ProductId] = new() { ProductId = product.ProductId, CanPurchase = product.CanPurchase, NextEligibleAt = product.NextEligibleAt, PurchasedCount = product.PurchasedCount, LimitCount = product.LimitCount, Pickups = product.Pickups };
        Changed?.Invoke();
        return true;
    }
}
