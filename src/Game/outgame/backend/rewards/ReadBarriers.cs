using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// When the server has last confirmed what, counted by one number that only grows. It is known for one account at a
/// time.
/// </summary>
sealed class ReadBarriers
{
    readonly Dictionary<string, long> _confirmed = [];
    long _count;
    (int Generation, string Uid) _account = (int.MinValue, "");

    public static (int Generation, string Uid) Account =>
        (AccountScopedCacheCoordinator.CurrentGeneration, AuthRuntimeContext.Instance.FirebaseUid ?? "");

    public RewardSettlement.ReadTicket Capture()
    {
        FollowAccount();
        return new(_count, _account.Generation, _account.Uid);
    }

    public void Mark(string key)
    {
        if (key.Length == 0)
            return;
        FollowAccount();
        _confirmed[key] = ++_count;
    }

    public bool IsNewer(string key, RewardSettlement.ReadTicket asked) =>
        (asked.AccountGeneration, asked.Uid) == _account && asked.Generation < _confirmed.GetValueOrDefault(key);

    void FollowAccount()
    {
        if (Account == _account)
            return;
        _account = Account;
        _confirmed.Clear();
    }
}
