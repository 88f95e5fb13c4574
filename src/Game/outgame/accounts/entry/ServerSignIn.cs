using Engine;
using OutGame.Analytics;
using OutGame.Backend;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>
/// Tells the server who plays, and asks whether he may. A blocked account is no failure here, since the screens decide
/// what follows.
/// </summary>
static class ServerSignIn
{
    /// <summary>False when the server could not be asked, or doesn't accept the player.</summary>
    public static async Task<bool> Tell(EntryWish wish, bool isNew)
    {
        bool[] done = await Task.WhenAll(TryRegister(wish.Player), Try(AskStatus));
        StartupRetryTelemetry.AuthBootstrapResult(
            done[0],
            done[1],
            isNew,
            wish.IsOfPlayingGuest,
            wish.IsAuto,
            "strict"
        );
        return done[0] && done[1];
    }

    /// <summary>Asks in the middle of a game. Without an answer nothing changes.</summary>
    public static async Task AskAgain()
    {
        if (AuthRuntimeContext.Uid.Length > 0)
            await Try(AskStatus);
    }

    /// <summary>The first half of <see cref="Tell"/>, with the same answer.</summary>
    public static Task<bool> TryRegister(AuthResult auth) => Try(() => Register(auth));

    static async Task Register(AuthResult auth)
    {
        string zone = DeviceTimeZoneResolver.TryGetTimeZoneId(out string? known) ? known : "";
        BootstrapUserResponse account = await BackendClients.Auth.BootstrapUserAsync(
            new()
            {
                email = auth.Email ?? "",
                displayName = auth.FirebaseUser?.DisplayName ?? "",
                rewardTimeZoneCandidate = zone,
            },
            CancellationToken.None
        );
        if (AuthRuntimeContext.Instance.FirebaseUid == account.uid)
            ReleaseChannelContext.ApplyFromDto(
                new() { playerId = account.uid, releaseChannel = account.profile.ops.releaseChannel }
            );
    }

    static async Task AskStatus()
    {
        AccountStatusGetResponse status = await BackendClients.Account.GetAccountStatusAsync(CancellationToken.None);
        // While another account is being checked, the server answers for that one. Its status must not count here.
        if (AuthRuntimeContext.Instance.FirebaseUid != status.uid)
            return;
        AuthRuntimeContext.Instance.SetAccountStatus(status);
        // The deletion may have been asked for on another device. The game goes on, and the next start asks the player.
        if (status.status == AccountStatusValues.DeletionRequested)
            StartScene.AskFirst();
    }

    static async Task<bool> Try(Func<Task> ask)
    {
        try
        {
            await ask();
            return true;
        }
        catch (BackendApiException refusal)
        {
            Log.Warning($"[auth] {refusal.EndpointName} was refused: {refusal.Code} {refusal.HttpStatus}");
            // Any other refusal is about the request, and not about the player.
            return !(
                refusal.IsAuthError
                || refusal.IsAppCheckError
                || refusal.Code == "PERMISSION_DENIED"
                || refusal.HttpStatus is 403 or > 499
            );
        }
        catch (Exception problem)
        {
            Log.Warning($"[auth] the server could not be asked: {problem.GetType().Name}: {problem.Message}");
            return false;
        }
    }
}
