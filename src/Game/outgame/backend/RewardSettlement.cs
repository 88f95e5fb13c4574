using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>Keeps an answer to an old question from undoing what the server has confirmed since it was asked.</summary>
public static class RewardSettlement
{
    /// <summary>Taken before a question is sent.</summary>
    public readonly record struct ReadTicket(long Generation, int AccountGeneration, string Uid);

    public const string BlessingsBarrierKey = "blessings";

    public static string WalletBarrierKey(string currency) => "wallet:" + currency;
    public static string KeyBarrierKey(string field) => "key:" + field;
    public static string PersistentBarrierKey(string field) => "persistent:" + field;

    public static ReadTicket CaptureReadTicket() => new(Game.Own<Barriers>().Generation, AccountScopedCacheCoordinator.CurrentGeneration, AuthRuntimeContext.Instance.FirebaseUid ?? "");

    public static bool IsCurrentAccount(ReadTicket ticket) =>
        ticket.AccountGeneration == AccountScopedCacheCoordinator.CurrentGeneration && ticket.Uid == (AuthRuntimeContext.Instance.FirebaseUid ?? "");

    /// <summary>What stands there now is what the server has just said.</summary>
    public static void MarkExact(string barrierKey)
    {
        Barriers barriers = Game.Own<Barriers>();
        barriers.Of[barrierKey] = ++barriers.Generation;
    }

    public static bool IsProtectedFromRead(string barrierKey, ReadTicket ticket) => Game.Own<Barriers>().Of.GetValueOrDefault(barrierKey) > ticket.Generation;

    public static void DropReadProtectedBalances(Dictionary<string, long> balances, ReadTicket ticket)
    {
        foreach (string currency in balances.Keys.Where(currency => IsProtectedFromRead(WalletBarrierKey(currency), ticket)).ToList()) balances.Remove(currency);
    }

    sealed class Barriers
    {
        public Dictionary<string, long> Of { get; } = [];
        public long Generation { get; set; }
    }
}
