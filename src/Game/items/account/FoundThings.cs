using System.Security.Cryptography;
using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Gives a player what he finds or wins, to his run or to his account, wherever it belongs. He has it at once, even
/// while the server can't be reached.
/// </summary>
public sealed class FoundThings
{
    /// <summary>The keys of the gifts of this session.</summary>
    readonly HashSet<string> _given = [];

    /// <summary>
    /// The key under which the server knows the gift of that name. A name that the server would refuse is replaced by
    /// its hash. Without a name each gift gets a key of its own.
    /// </summary>
    public static string KeyOf(string? name)
    {
        const string Start = "igl:";
        const int Longest = 128,
            Bytes = 16;
        string key = name?.Trim() ?? "";
        if (key.Length == 0)
            return Start + PurseCalls.NewKey;
        bool isPlain = key.All(static letter => char.IsLetterOrDigit(letter) || letter is '-' or '.' or ':' or '_');
        if (isPlain && key.Length <= Longest)
            return key;
        return Start + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(key)).AsSpan(0, Bytes));
    }

    /// <summary>
    /// As <see cref="Give"/>, but also what the hero carries, each time anew, and keys to modes, which come only from
    /// the server.
    /// </summary>
    public Task<bool> Grant(ItemIDType item, int amount, string reason, string? name) =>
        amount == 0
            ? Task.FromResult(true)
            : ThingPlaces.Of(item) switch
            {
                HeroPocket pocket => pocket.Change(item, amount, reason, name),
                KeyPurse keys when amount > 0 => keys.Change(item, amount, reason, name),
                _ => Task.FromResult(Give(item, amount, reason, name)),
            };

    /// <param name="name">
    /// Identifies this gift, so that giving it again changes nothing. Without a name each call counts.
    /// </param>
    public bool Give(ItemIDType item, int amount, string reason, string? name)
    {
        // What no account can own has no name there.
        bool isGiven =
            amount > 0
            && AccountItems.Of(item) is not null
            && ThingPlaces.Of(item) is { } place
            && Once(name, key => place.TryChangeAtOnce(item, amount, reason, key));
        if (!isGiven)
            Log.Warning($"[RewardGrant] Failed to grant {item} x{amount} for {reason}.");
        else if (EquipmentFragments.IsFragment(item))
            ItemManager.Instance.Fragments.ConvertAll().Watch("making boxes of fragments");
        return isGiven;
    }

    /// <summary>Makes a change once. Also true when it was made before.</summary>
    /// <param name="change">Gets the change's key for the server. False when it can't be made.</param>
    public bool Once(string? name, Func<string, bool> change)
    {
        string key = KeyOf(name);
        if (string.IsNullOrWhiteSpace(name))
            return change(key);
        // Marked before the change, since listeners of the change may ask for the same gift again. The gift may also
        // have been given before a restart; then the queue still holds it.
        if (
            !_given.Add(key)
            || DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Any(told => told.idempotencyKey == key)
        )
            return true;
        if (change(key))
            return true;
        _given.Remove(key);
        return false;
    }
}
