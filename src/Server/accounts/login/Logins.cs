using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Identity;

namespace Server;

enum LoginAnswer
{
    Welcome,
    Wrong,
    Pause,
    Taken,
    UnfitName,
    UnfitPassword,
}

/// <summary>The names and passwords of players who sign in at this server.</summary>
sealed class Logins(IAccountStore store, TimeProvider clock)
{
    public const int LongestName = 20,
        LongestPassword = 200;
    const int ShortestName = 3,
        ShortestPassword = 8;
    const int FreeGuesses = 5,
        FreeGuessesOfAddress = 50;

    const string OpenCodes = "open";

    static readonly Login _nobody = new("", "");

    readonly PasswordHasher<Login> _hasher = new();
    readonly Guesses _guesses = new(store, clock);

    // Checking a password keeps a processor core busy for a while, so only a quarter of them may do so at a time.
    readonly SemaphoreSlim _turns = new(Math.Max(1, Environment.ProcessorCount / 4));
    string? _hashOfNobody;

    /// <returns>The login's id is only there together with <see cref="LoginAnswer.Welcome"/>.</returns>
    public async Task<(LoginAnswer, string?)> Make(string name, string password, string address)
    {
        if (Key(name) is not { } key)
            return (LoginAnswer.UnfitName, null);
        if (password.Length is < ShortestPassword or > LongestPassword)
            return (LoginAnswer.UnfitPassword, null);
        if (!await _guesses.MayTry(address, FreeGuessesOfAddress))
            return (LoginAnswer.Pause, null);
        // The id is random and doesn't follow from the name: a name can be given up and taken by somebody else.
        var made = new Login(
            Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16)),
            await InTurn(() => _hasher.HashPassword(_nobody, password))
        );
        bool isFree = await store.Change(key, entries =>
        {
            if (entries.Find("login") is not null)
                return false;
            entries.Put("login", $"{made.Subject} {made.Hash}");
            return true;
        });
        return isFree ? (LoginAnswer.Welcome, made.Subject) : (LoginAnswer.Taken, null);
    }

    /// <inheritdoc cref="Make"/>
    public async Task<(LoginAnswer, string?)> Check(string name, string password, string address)
    {
        if (Key(name) is not { } key || password.Length > LongestPassword)
            return (LoginAnswer.Wrong, null);
        if (!await _guesses.MayTry(address, FreeGuessesOfAddress) || !await _guesses.MayTry(key, FreeGuesses))
            return (LoginAnswer.Pause, null);
        Login? known = await store.Change(key, entries =>
            entries.Find("login")?.Split(' ') is [var subject, var hash] ? new Login(subject, hash) : null
        );
        // The password isn't checked inside the store, where everybody else would have to wait. An unknown name takes
        // just as long, so that nobody can find out which names exist.
        bool isRight = await InTurn(() =>
            _hasher.VerifyHashedPassword(
                _nobody,
                known?.Hash ?? (_hashOfNobody ??= _hasher.HashPassword(_nobody, "")),
                password
            ) != PasswordVerificationResult.Failed
        );
        if (!isRight || known is null)
            return (LoginAnswer.Wrong, null);
        await _guesses.Forgive(address, all: false);
        await _guesses.Forgive(key, all: true);
        return (LoginAnswer.Welcome, known.Subject);
    }

    /// <summary>Makes a code that the browser carries back to the game. It can be used once, at any host.</summary>
    public async Task<string> GiveCode(string subject)
    {
        const int MostOpen = 4;
        string code = Guid.NewGuid().ToString("N");
        await store.Change("codes:" + subject, entries =>
        {
            entries.Put(OpenCodes, string.Join(' ', CodesIn(entries).Append(code).TakeLast(MostOpen)));
            return true;
        });
        return code;
    }

    public Task<bool> TakeCode(string subject, string code) => store.Change("codes:" + subject, entries =>
        {
            List<string> open = CodesIn(entries);
            if (!open.Remove(code))
                return false;
            entries.Put(OpenCodes, string.Join(' ', open));
            return true;
        });

    static List<string> CodesIn(IEntries entries) =>
        [.. (entries.Find(OpenCodes) ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries)];

    async Task<T> InTurn<T>(Func<T> work)
    {
        await _turns.WaitAsync();
        try
        {
            return await Task.Run(work);
        }
        finally
        {
            _turns.Release();
        }
    }

    /// <summary>
    /// The key under which a name is stored, the same for all ways to type it; null for a name that isn't allowed.
    /// </summary>
    static string? Key(string name)
    {
        string plain = name.Trim().Normalize(NormalizationForm.FormKC).ToUpperInvariant();
        return plain.Length is >= ShortestName and <= LongestName && !plain.Any(char.IsControl)
            ? "login:" + plain
            : null;
    }

    sealed record Login(string Subject, string Hash);
}
