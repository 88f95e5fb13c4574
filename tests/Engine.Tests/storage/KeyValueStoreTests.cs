/*
 * Checks that settings reach the disk and are found by the next store made on it, also after
 * failed writes and after the store was disposed. The disk is kept in memory, and its CallsLeft
 * decides which change fails.
 */
using Engine;
using Xunit;

public sealed class KeyValueStoreTests
{
    [Fact]
    public void Settings_survive_a_restart_whatever_their_keys_are()
    {
        var disk = new ForgetfulFiles();
        var store = new KeyValueStore(disk);
        store.SetText("../name/한글 \"x\"", "값");
        store.SetInt("volume", 7);
        store.SetFloat("size", 1.25f);
        store.Flush();
        var again = new KeyValueStore(disk);
        Assert.Equal(
            ("값", 7, 1.25f, 3),
            (
                again.GetText("../name/한글 \"x\""),
                again.GetInt("volume"),
                again.GetFloat("size"),
                again.GetInt("none", 3)
            )
        );
        again.Delete("volume");
        Assert.False(again.Has("volume"));
    }

    [Fact]
    public void Settings_outlive_a_disk_that_fails_for_a_while()
    {
        var disk = new ForgetfulFiles();
        disk.Write("settings.json", "{ cut o"u8);
        // The damaged file can't be set aside.
        disk.CallsLeft = 1;
        var store = new KeyValueStore(disk);
        store.SetInt("volume", 7);
        // Nor can the new one be written.
        disk.CallsLeft = 1;
        // The failure is returned, not thrown, and the store keeps its values, so that a later
        // Flush can write them.
        Assert.False(store.Flush());
        disk.CallsLeft = int.MaxValue;
        Assert.True(store.Flush());
        // The damaged file was set aside late, but before the new one took its place.
        Assert.Equal((7, true), (new KeyValueStore(disk).GetInt("volume"), disk.Has("settings.json.broken-1")));
    }

    [Fact]
    public void A_game_that_has_ended_leaves_the_settings_to_the_next_one()
    {
        var disk = new ForgetfulFiles();
        var store = new KeyValueStore(disk);
        store.SetInt("volume", 7);
        store.FlushSoon();
        store.SetInt("starts", 2);
        // Disposing writes what is still unsaved, here also the value set after FlushSoon. From
        // then on, changes no longer reach the disk.
        store.Dispose();
        store.SetInt("volume", 1);
        Assert.False(store.Flush());
        var next = new KeyValueStore(disk);
        Assert.Equal((7, 2), (next.GetInt("volume"), next.GetInt("starts")));
    }
}
