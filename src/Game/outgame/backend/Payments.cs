using System.Reflection;
using Engine;

namespace OutGame.Backend;

/// <summary>
/// What was paid or claimed and isn't granted yet. An answer may have been lost after the server had taken the price, so the next
/// try for the same thing carries the same key, and counts once.
/// </summary>
sealed class Payments
{
    readonly Dictionary<(string Uid, string Wish), Payment> _open = [];

    /// <param name="request">Gets the key, unless it brings its own.</param>
    public Payment Open(object request)
    {
        string uid = PurseCalls.Uid, wish = $"{request.GetType().Name}/{Game.Own<WireJson>().Write(request)}";
        if (_open.GetValueOrDefault((uid, wish)) is not { IsUnderWay: true } payment) _open[(uid, wish)] = payment = new(uid, wish, PaymentKeys.Begin(uid, wish, PurseCalls.NewKey));
        // A request without the field names its wish by what it asks for.
        if (request.GetType().GetField("idempotencyKey") is { } key && key.GetValue(request) is null or "") key.SetValue(request, payment.Key);
        return payment;
    }

    public void Close(Payment payment)
    {
        _open.Remove((payment.Uid, payment.Wish));
        PaymentKeys.End(payment.Uid, payment.Wish);
    }
}

sealed record Payment(string Uid, string Wish, string Key)
{
    public bool IsUnderWay { get; set; }
}
