/*
 * Checks what the device remembers about its last player and how the status of an account is
 * changed. A started GameDriver supplies the key-value store, in which PlayerDataService keeps one
 * record as JSON under Key. The status lives in the shared AuthRuntimeContext, so its test works
 * on that instance and clears the session at the end.
 */
using Engine;
using OutGame.Auth;
using Xunit;

public sealed class PlayerDataServiceTests : IDisposable
{
    const string Key = "player_auth_cache";

    readonly GameDriver _driver = GameDriver.Start("dim");

    static KeyValueStore Store => Game.Of<KeyValueStore>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_device_knows_who_played_last_and_who_before_him()
    {
        var known = new PlayerDataService();
        Assert.Equal("", Enter("a"));
        Assert.Equal("a", Enter("b"));
        // Entering the same uid again does not make it its own predecessor: after a, b, b the
        // previous one is still a, and c then moves b there.
        Assert.Equal("a", Enter("b"));
        Assert.Equal("b", Enter("c"));
        // A second service has only the store to read from. A Firebase user is not restored from
        // it and comes back as null, while provider and uid survive.
        AuthResult again = new PlayerDataService().CachedAuth;
        Assert.Equal((AuthProviderType.Guest, "c", null), (again.Provider, again.FirebaseUid, again.FirebaseUser));
        // A null result removes the key instead of storing an empty record.
        known.SetAuth(null, null);
        Assert.False(Store.Has(Key));

        string Enter(string uid)
        {
            known.UpsertAuthRecord(new() { FirebaseUser = new(uid, static _ => Task.FromResult<string?>(null)) });
            Assert.Contains($"\"firebaseUid\":\"{uid}\"", Store.GetText(Key));
            return known.CachedPreviousFirebaseUid ?? "";
        }
    }

    /// <summary>
    /// Provider names are matched by case: "google" is not recognised and falls back to Guest. An
    /// empty provider drops the record and deletes the key, while text that is no JSON gives no
    /// record but stays stored.
    /// </summary>
    [Theory]
    [InlineData("""{"provider":"Google","firebaseUid":"a"}""", AuthProviderType.Google, true)]
    [InlineData("""{"provider":"google","firebaseUid":"a"}""", AuthProviderType.Guest, true)]
    [InlineData("""{"provider":"","firebaseUid":"a"}""", null, false)]
    [InlineData("half a rec", null, true)]
    public void A_damaged_memory_is_no_memory(string stored, AuthProviderType? provider, bool isKept)
    {
        Store.SetText(Key, stored);
        Assert.Equal(provider, new PlayerDataService().CachedAuth?.Provider);
        Assert.Equal(isKept, Store.Has(Key));
    }

    [Fact]
    public void Only_what_a_status_says_is_changed()
    {
        AuthRuntimeContext account = AuthRuntimeContext.Instance;
        account.SetAccountStatus(
            new()
            {
                status = "banned",
                reason = "why",
                bannedAt = "then",
            }
        );
        // Empty and null both mean "leave as it is" here, so all three values survive.
        account.OverrideAccountStatus("", null, null);
        Assert.Equal(("banned", "why", "then"), (account.AccountStatus, account.AccountStatusReason, account.BannedAt));
        account.OverrideAccountStatus("deletion_requested", null, "soon");
        Assert.Equal("deletion_requested", account.AccountStatus);
        Assert.Equal("why", account.AccountStatusReason);
        Assert.Equal("soon", account.DeletionScheduledAt);
        // A full set replaces everything: an empty status object reads as "normal" with an empty
        // reason. ClearSession goes further and leaves null.
        account.SetAccountStatus(new());
        Assert.Equal(("normal", ""), (account.AccountStatus, account.AccountStatusReason));
        account.ClearSession();
        Assert.Null(account.AccountStatusReason);
    }
}
