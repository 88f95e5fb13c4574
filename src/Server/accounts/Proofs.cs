using System.Buffers.Text;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// Proves who a player is. A guest's account id is derived from the secret on the device alone. So a guest finds the
/// account again after years, from a copied folder, or when the answer to the very first request was lost. Tokens are
/// signed with a key that is stored with the accounts, so all hosts share it and it moves with the database.
/// </summary>
sealed class Proofs(byte[] key, TimeProvider clock)
{
    const int SecretLength = 64;
    static readonly TimeSpan _lasts = TimeSpan.FromHours(1);

    public static async Task<Proofs> Load(IAccountStore store, TimeProvider clock)
    {
        const string Name = "tokenKey";
        string key = await store.Change(IAccountStore.ServerItself, entries =>
        {
            if (entries.Find(Name) is { } known)
                return known;
            string made = Convert.ToHexString(RandomNumberGenerator.GetBytes(32));
            entries.Put(Name, made);
            return made;
        });
        return new(Convert.FromHexString(key), clock);
    }

    /// <summary>The account id of the guest who has this secret.</summary>
    public static string GuestOf(string secret) => Mark("guest", secret)[..28];

    /// <summary>A hash by which a secret can be recognised. The secret can't be found from it.</summary>
    /// <param name="purpose">A hash for one purpose is of no use for any other.</param>
    public static string Mark(string purpose, string secret)
    {
        // A shorter secret could be guessed.
        if (secret.Length != SecretLength || !secret.All(char.IsAsciiHexDigit))
            throw new RefusedException(
                "INVALID_ARGUMENT",
                $"The secret must be {SecretLength} random hexadecimal digits."
            );
        return Convert.ToHexStringLower(
            SHA256.HashData(Encoding.ASCII.GetBytes($"{purpose}:{secret.ToUpperInvariant()}"))
        );
    }

    public IdentitySignInResponse SignIn(string uid)
    {
        string text = string.Create(
            CultureInfo.InvariantCulture,
            $"{uid}.{(clock.GetUtcNow() + _lasts).ToUnixTimeSeconds()}"
        );
        return new()
        {
            uid = uid,
            idToken = $"{text}.{Sign(text)}",
            expiresInSeconds = (int)_lasts.TotalSeconds,
        };
    }

    /// <summary>The account id in a token.</summary>
    /// <exception cref="RefusedException">The token wasn't signed here, or it has expired.</exception>
    public string Check(string? authorization)
    {
        const string Scheme = "Bearer ";
        if (
            authorization?.StartsWith(Scheme, StringComparison.Ordinal) == true
            && authorization[Scheme.Length..].Split('.') is [var uid, var end, var signature]
            && IsSigned($"{uid}.{end}", signature)
            && IsAhead(end)
        )
            return uid;
        throw new RefusedException("UNAUTHENTICATED", "Sign in first.");
    }

    /// <summary>
    /// A signed text that proves that this device has begun a login. The server doesn't have to store it.
    /// </summary>
    public string Word(string device, DateTimeOffset until)
    {
        string end = until.ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture);
        return $"{end}.{Sign(WordText(device, end))}";
    }

    public bool IsWord(string word, string device) =>
        word.Split('.') is [var end, var signature] && IsSigned(WordText(device, end), signature) && IsAhead(end);

    // The signed text has one more dot than that of a token. Otherwise it could be used as a token for an account
    // called "login".
    static string WordText(string device, string end) => $"login.{device}.{end}";

    bool IsSigned(string text, string signature) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(signature), Encoding.UTF8.GetBytes(Sign(text)));

    /// <param name="end">A time whose signature has been checked: anything else might not even be a number.</param>
    bool IsAhead(string end) => long.Parse(end, CultureInfo.InvariantCulture) > clock.GetUtcNow().ToUnixTimeSeconds();

    string Sign(string text) => Base64Url.EncodeToString(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(text)));
}
