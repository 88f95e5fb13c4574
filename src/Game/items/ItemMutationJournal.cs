using System.Security.Cryptography;
using System.Text;
using Engine;
using OutGame.Auth;

/// <summary>
/// Keeps requests about items on the disk until the server has settled them. After a restart they are sent again with
/// the same key.
/// </summary>
public static class ItemMutationJournal
{
    const string Folder = "item_mutations";

    /// <summary>The content of the file when no request waits any more.</summary>
    const string Settled = "null";

    /// <summary>
    /// The account that plays. It is captured before each question, since an answer belongs to the account that asked.
    /// </summary>
    public readonly record struct Scope(string? Uid, string? Channel, int Generation)
    {
        public bool IsValid => !string.IsNullOrEmpty(Uid);
        public bool IsCurrent => IsValid && this == Capture();
    }

    public static Scope Capture() =>
        new(AuthRuntimeContext.Uid, ReleaseChannelContext.Channel, AccountScopedCacheCoordinator.CurrentGeneration);

    /// <summary>
    /// False when the disk can't be read now, or nobody is signed in. True with null when nothing waits. A damaged
    /// record is set aside under another name and treated like a missing one, or it would hold up all later requests.
    /// </summary>
    /// <param name="isWhole">
    /// Returns false for a record in which something is missing. It then counts as damaged.
    /// </param>
    /// <param name="wasDamaged">Called when there was a damaged record.</param>
    public static bool TryRead<T>(
        Scope scope,
        string operation,
        out T? pending,
        Predicate<T>? isWhole = null,
        Action? wasDamaged = null
    )
        where T : class
    {
        pending = null;
        if (!scope.IsValid)
            return false;
        string path = PathFor(scope, operation);
        try
        {
            string text = Game.Of<IFiles>().Read(path) is { } bytes ? Encoding.UTF8.GetString(bytes) : Settled;
            if (text == Settled)
                return true;
            T? found = Parse<T>(text);
            if (found is not null && isWhole?.Invoke(found) != false)
            {
                pending = found;
                return true;
            }
            SafeFile.KeepDamaged(Game.Of<IFiles>(), path, path);
            wasDamaged?.Invoke();
            return true;
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[ItemMutationJournal] Read failed: {problem.GetType().Name}");
            return false;
        }
    }

    /// <summary>True when the record is on the device.</summary>
    /// <param name="pending">Null when all is settled.</param>
    public static bool TryWrite<T>(Scope scope, string operation, T? pending)
        where T : class
    {
        if (!scope.IsValid)
            return false;
        string path = PathFor(scope, operation);
        IFiles files = Game.Of<IFiles>();
        try
        {
            files.Write(path + ".tmp", Encoding.UTF8.GetBytes(Game.Own<WireJson>().Write(pending)));
            files.Move(path + ".tmp", path);
            files.Flush();
            return true;
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[ItemMutationJournal] Save failed: {problem.GetType().Name}");
            return false;
        }
    }

    /// <summary>The name doesn't contain the generation, since a record waits until its account plays again.</summary>
    static string PathFor(Scope scope, string operation) =>
        $"{Folder}/"
        + Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes($"{scope.Uid}|{scope.Channel}|{operation}")))
        + ".json";

    static T? Parse<T>(string text)
        where T : class
    {
        try
        {
            return Game.Own<WireJson>().Read<T>(text);
        }
        catch (WireJsonException problem)
        {
            Log.Warning($"[ItemMutationJournal] Read failed: {problem.GetType().Name}");
            return null;
        }
    }
}
