using System.Buffers.Text;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// Tells who a player is. A guest's id follows from his secret alone, so he finds his account after years, in a copied folder,
/// and also when the answer to his first request was lost. Tokens are signed with a key that lies with the accounts: all hosts
/// know it, and it moves with them.
/// </summary>
sealed class Proofs(byte[] key, TimeProvider clock)
{
    const int SecretLength = 64;
    static readonly TimeSpan _lasts = TimeSpan.FromHours(1);

    public static async Task<Proofs> Load(IStore store, TimeProvider clock)
    {
        const string Name = "tokenKey";
        // No player has an empty id.
        return new(Convert.FromHexString(await store.Change("", entries =>
        {
            if (entries.Find(Name) is { } known) return known;
            string made = Convert.ToHexString(RandomNumberGenerator.GetBytes(32));
            entries.Put(Name, made);
            return made;
        })), clock);
    }

    public IdentitySignInResponse SignIn(IdentitySignInRequest asked)
    {
        // Anything shorter could be guessed.
        if (asked.secret.Length != SecretLength || !asked.secret.All(char.IsAsciiHexDigit)) throw new RefusedException("INVALID_ARGUMENT", $"The secret must be {SecretLength} random hexadecimal digits.");
        string uid = Convert.ToHexStringLower(SHA256.HashData(Encoding.ASCII.GetBytes("guest:" + asked.secret.ToUpperInvariant())).AsSpan(0, 14));
        string text = string.Create(CultureInfo.InvariantCulture, $"{uid}.{(clock.GetUtcNow() + _lasts).ToUnixTimeSeconds()}");
        return new() { uid = uid, idToken = $"{text}.{Sign(text)}", expiresInSeconds = (int)_lasts.TotalSeconds };
    }

    /// <summary>The account whose token it is.</summary>
    /// <exception cref="RefusedException">It is none of ours, or too old.</exception>
    public string Check(string? authorization)
    {
        const string Scheme = "Bearer ";
        if (authorization?.StartsWith(Scheme, StringComparison.Ordinal) == true && authorization[Scheme.Length..].Split('.') is [var uid, var end, var signature]
            && CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(signature), Encoding.UTF8.GetBytes(Sign($"{uid}.{end}")))
            && long.Parse(end, CultureInfo.InvariantCulture) > clock.GetUtcNow().ToUnixTimeSeconds()) return uid;
        throw new RefusedException("UNAUTHENTICATED", "Sign in first.");
    }

    string Sign(string text) => Base64Url.EncodeToString(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(text)));
}
