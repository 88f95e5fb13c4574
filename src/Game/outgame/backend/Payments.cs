using System.Reflection;
using Engine;

namespace OutGame.Backend;

/// <summary>
/// What was paid or claimed and isn't granted yet. An answer may have been lost after the server had taken the price, so the next
/// try for the same thing carries the same key, and counts once.
/// </summary>
sealed class Payments
{
    readonly Dictionary<string, Payment> _open = [];

    /// <param name="request">Gets the key, unless it brings its own.</param>
    public Payment Open(object request)
    {
        string wish = $"{PurseCalls.Uid}/{request.GetType().Name}/{Game.Own<WireJson>().Write(request)}";
        if (!_open.TryGetValue(wish, out Payment? payment)) _open[wish] = payment = new(wish, PurseCalls.NewKey);
        // A request without the field names its wish by what it asks for.
        if (request.GetType().GetField("idempotencyKey") is { } key && key.GetValue(request) is null or "") key.SetValue(request, payment.Key);
        return payment;
    }

    public void Close(Payment payment) => _open.Remove(payment.Wish);
}

sealed record Payment(string Wish, string Key)
{
    public bool IsUnderWay { get; set; }
}
