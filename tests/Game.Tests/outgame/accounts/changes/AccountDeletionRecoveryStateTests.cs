/*
 * Saves the marker of an account that is to be deleted in one game, then loads it in a second game
 * on the same disk. The rows tell apart what TrySave refuses at once and what TryLoad refuses
 * later, when the stored text has been overwritten.
 */
using Engine;
using OutGame.Auth;
using Xunit;

public sealed class AccountDeletionRecoveryStateTests
{
    readonly ForgetfulFiles _disk = new();

    [Theory]
    [InlineData(AuthProviderType.Google, " me ", null, true)]
    [InlineData(AuthProviderType.Google, " ", null, false)]
    [InlineData(AuthProviderType.Guest, "me", null, false)]
    [InlineData(AuthProviderType.Apple, "me", """{"version":2,"targetUid":"me","provider":1}""", false)]
    [InlineData(AuthProviderType.Apple, "me", """{"version":1,"targetUid":"me","provider":3}""", false)]
    [InlineData(AuthProviderType.Apple, "me", """{"version":1,"targetUid":" ","provider":1}""", false)]
    [InlineData(AuthProviderType.Apple, "me", "half a fi", false)]
    public void An_account_to_be_deleted_is_remembered_only_if_it_can_be_read(
        AuthProviderType provider,
        string uid,
        string? stored,
        bool isThere
    )
    {
        using (Start())
        {
            // A blank uid and a guest are refused here. The rows with stored text have a valid uid
            // and provider, so saving succeeds and only the text written over it can fail.
            Assert.Equal(
                isThere || stored is not null,
                AccountDeletionRecoveryState.TrySave(uid, provider, "2030-01-01", null)
            );
            if (stored is not null)
                Game.Of<KeyValueStore>().SetText(AccountDeletionRecoveryState.Key, stored);
            Game.Of<KeyValueStore>().Flush();
        }
        using GameDriver driver = Start();
        Assert.Equal(isThere, AccountDeletionRecoveryState.TryLoad(out AccountDeletionRecoveryState.Marker? marker));
        // The uid comes back trimmed, " me " as "me", and the null of the last argument comes back
        // as an empty string.
        Assert.Equal(isThere ? new("me", provider, "2030-01-01", "") : null, marker);
        // What can't be read is thrown away.
        Assert.Equal(isThere, Game.Of<KeyValueStore>().Has(AccountDeletionRecoveryState.Key));
    }

    GameDriver Start() => GameDriver.Start("dim", files: _disk);
}
