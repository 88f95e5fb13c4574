using Engine;
using OutGame.Analytics;
using OutGame.Backend;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>
/// Tells the server who plays, and asks whether he may. A status never fails: whoever shows it decides about it.
/// </summary>
static class ServerSignIn
{
    /// <summary>False when the server could not be asked, or doesn't believe him.</summary>
    public static async Task<bool> Tell(AuthResult auth, bool isNew, bool isAuto, bool isBesideGame)
    {
        bool[] done = await Task.WhenAll(TryRegister(auth), Try(AskStatus));
        StartupRetryTelemetry.AuthBootstrapResult(done[0], done[1], isNew, isBesideGame, isAuto, "strict");
        return done[0] && done[1];
    }

    /// <summary>In the middle of a game. A server that is away changes nothing.</summary>
    public static async Task AskAgain()
    {
        if (AuthRuntimeContext.Uid is { Length: > 0 })
            await Try(AskStatus);
    }

    /// <summary>He is let in all the same: the next sign-in tells it again.</summary>
    public static Task<bool> TryRegister(AuthResult auth) => Try(() => Register(auth));

    static async Task Register(AuthResult auth)
    {
        if (auth.FirebaseUser is not { } user)
            return;
        string zone = DeviceTimeZoneResolver.TryGetTimeZoneId(out string? known) ? known : "";
        BootstrapUserResponse account = await BackendClients.Auth.BootstrapUserAsync(
            new()
            {
                email = auth.Email ?? "",
                displayName = user.DisplayName ?? "",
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
        string? asked = AuthRuntimeContext.Instance.FirebaseUid;
        AccountStatusGetResponse status = await BackendClients.Account.GetAccountStatusAsync(CancellationToken.None);
        if (AuthRuntimeContext.Instance.FirebaseUid != asked)
            return;
        AuthRuntimeContext.Instance.SetAccountStatus(status);
        // Asked for on another device, maybe. Whoever plays isn't interrupted, but he has to know before it is gone.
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
            // Any other refusal is about the request and not about who asks.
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
