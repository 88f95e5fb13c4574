using System.Buffers.Text;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// Tells who a player is. A guest's id follows from his secret alone, so he finds his account after years, in a copied
/// folder, and also when the answer to his first request was lost. Tokens are signed with a key that lies with the
/// accounts: all hosts know it, and it moves with them.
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

    /// <summary>The guest to whom that secret belongs.</summary>
    public static string GuestOf(string secret) => Mark("guest", secret)[..28];

    /// <summary>What a secret is known by. Whoever learns it can't tell the secret.</summary>
    /// <param name="purpose">A mark for one purpose is of no use for any other.</param>
    public static string Mark(string purpose, string secret)
    {
        // Anything shorter could be guessed.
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

    /// <summary>The account whose token it is.</summary>
    /// <exception cref="RefusedException">It is none of ours, or too old.</exception>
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

    /// <summary>A word that proves until its end that this device has asked. Nothing need be kept for it.</summary>
    public string Word(string device, DateTimeOffset until)
    {
        string end = until.ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture);
        return $"{end}.{Sign(WordText(device, end))}";
    }

    public bool IsWord(string word, string device) =>
        word.Split('.') is [var end, var signature] && IsSigned(WordText(device, end), signature) && IsAhead(end);

    // What is signed has one dot more than in a token, or the word would be one, for an account of that name.
    static string WordText(string device, string end) => $"login.{device}.{end}";

    bool IsSigned(string text, string signature) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(signature), Encoding.UTF8.GetBytes(Sign(text)));

    /// <param name="end">Only one that was signed: anybody can send what is no time.</param>
    bool IsAhead(string end) => long.Parse(end, CultureInfo.InvariantCulture) > clock.GetUtcNow().ToUnixTimeSeconds();

    string Sign(string text) => Base64Url.EncodeToString(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(text)));
}
