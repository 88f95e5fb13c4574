using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>Gives whoever starts the game an account. He is asked nothing and waits for nothing; a server that is away is tried again beside the game.</summary>
public static class GuestEntry
{
    static readonly IReadOnlyList<int> _waitSeconds = [2, 4, 8, 30, 60];

    public static async Task SignInAsync()
    {
        IdentityService identity = Game.Of<IdentityService>();
        // Who has played here before is known without any server.
        if (identity.CurrentUser is { } known) Enter(known);
        for (int tries = 0; ; tries++)
            try
            {
                Enter(await identity.SignInAnonymouslyAsync(CancellationToken.None));
                BootstrapUserResponse account = await BackendClients.Auth.BootstrapUserAsync(new() { rewardTimeZoneCandidate = Game.Current.Clock.LocalTimeZone.Id }, CancellationToken.None);
                if (AuthRuntimeContext.Instance.FirebaseUid == account.uid) ReleaseChannelContext.ApplyFromDto(new() { playerId = account.uid, releaseChannel = account.profile.ops.releaseChannel });
                return;
            }
            catch (Exception problem) when (problem is BackendCallException or BackendApiException)
            {
                Log.Warning($"[auth] no server for the account yet: {problem.Message}");
                await Task.Delay(TimeSpan.FromSeconds(_waitSeconds[Math.Min(tries, _waitSeconds.Count - 1)]), Game.Current.Clock);
            }
    }

    static void Enter(IdentityUser user)
    {
        if (AuthRuntimeContext.Instance.FirebaseUid != user.UserId) AuthRuntimeContext.Instance.SetSession(new AuthResult { FirebaseUser = user });
    }
}
