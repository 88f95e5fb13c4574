using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>
/// Keeps what a player has agreed to before he had an account. The server hears of it as soon as he has one, however
/// many starts that takes.
/// </summary>
public static class DeferredTermsConsent
{
    const string Key = "player_terms_deferred_pending";

    public static bool HasPending => Store.Has(Key);

    static KeyValueStore Store => Game.Of<KeyValueStore>();

    /// <summary>Null until the player has an account, and while that is being changed.</summary>
    static string? Player =>
        AuthRuntimeContext.Uid is { Length: > 0 } uid && IdentityService.LiveUid == uid ? uid : null;

    public static void MarkPending(bool marketingAccepted, string shownTermsVersion)
    {
        Store.SetText(
            Key,
            Game.Own<WireJson>()
                .Write(
                    new PendingConsent
                    {
                        marketingAccepted = marketingAccepted,
                        shownTermsVersion = shownTermsVersion,
                        acceptedAtUtc = Game
                            .Current.Clock.GetUtcNow()
                            .UtcDateTime.ToString("O", CultureInfo.InvariantCulture),
                    }
                )
        );
        Store.Flush();
    }

    /// <summary>Tells the server. This never fails: what the server didn't take is sent the next time.</summary>
    public static Task TrySubmitIfReadyAsync()
    {
        Submission known = Game.Own<Submission>();
        if (known.UnderWay is not { IsCompleted: false })
            known.UnderWay = Submit();
        return known.UnderWay;
    }

    /// <summary>Drops a consent that belongs to the last player.</summary>
    public static void ClearPending()
    {
        if (!HasPending)
            return;
        Store.Delete(Key);
        Store.Flush();
    }

    static async Task Submit()
    {
        if (Store.GetText(Key) is not { Length: > 0 } kept || Player is not { } uid)
            return;
        if (Read(kept) is not { } pending)
        {
            ClearPending();
            return;
        }
        var inForce = new TermsInForce();
        await inForce.Read();
        (string terms, string privacy, string marketing) = inForce.Versions(pending.shownTermsVersion);
        // The consent doesn't name its player. It belongs to the one who played when it was read, and to nobody after
        // him.
        if (Player != uid)
            return;
        ServerAnswer<AuthAcceptTermsResponse> answer = await BackendClient.Ask(
            BackendClients.Auth.AcceptTermsAsync(
                new()
                {
                    acceptedTermsVersion = terms,
                    acceptedPrivacyVersion = privacy,
                    marketingAccepted = pending.marketingAccepted,
                    marketingAcceptedVersion = marketing,
                },
                CancellationToken.None
            )
        );
        if (answer.Granted is null)
            return;
        if (Player == uid)
            AcceptedTermsProof.Save(terms, privacy);
        if (Store.GetText(Key) == kept)
            ClearPending();
    }

    /// <summary>Null for a text that can't be read.</summary>
    static PendingConsent? Read(string kept)
    {
        try
        {
            return Game.Own<WireJson>().Read<PendingConsent>(kept);
        }
        catch (FormatException)
        {
            return null;
        }
    }

    /// <summary>The consent as it is stored.</summary>
    sealed class PendingConsent
    {
        public bool marketingAccepted;
        public string shownTermsVersion = "";
        public string acceptedAtUtc = "";
    }

    sealed class Submission
    {
        public Task? UnderWay { get; set; }
    }
}
