/*
 * Checks which device's save the server keeps and to whom it hands it out. Put offers a copy under
 * a mark of device, number, last seen time and earlier devices, and returns whether it was
 * accepted. Get asks for the snapshot under such a mark and returns its text, which is empty when
 * the device needs no copy. The tests alternate the two and so follow a single kept copy through
 * several devices.
 */
using System.Text;
using Xunit;

public sealed class KeptCopiesTests
{
    [Fact]
    public async Task A_device_gets_the_copy_of_another_one_but_not_its_own()
    {
        await using OneAccount account = await OneAccount.Start();
        // The numbers count for each device on its own: "home" at 2 already has this copy, whereas
        // "laptop" gets it although its 5 is higher.
        Assert.True(await Put(account, "home", 2, "", "two"));
        Assert.Equal("", await Get(account, "home", 2, ""));
        Assert.Equal("{two}", await Get(account, "laptop", 5, ""));
        // A copy that comes late changes nothing, and a save that was put back from before lacks the newest.
        Assert.True(await Put(account, "home", 1, "", "one"));
        Assert.Equal("{two}", await Get(account, "home", 1, ""));
    }

    /// <summary>
    /// A higher number doesn't help a device that hasn't seen the kept copy: "laptop" is refused
    /// with 6 against the 2 of "home", and later "home" with 3. What counts is the time of the
    /// newest copy, sent back as seen.
    /// </summary>
    [Fact]
    public async Task Only_who_has_seen_the_newest_copy_may_replace_it()
    {
        await using OneAccount account = await OneAccount.Start();
        await Put(account, "home", 2, "", "two");
        Assert.False(await Put(account, "laptop", 6, "", "old"));
        string seen = (await account.Ask<SaveSnapshotResponse>("saveGetSnapshot")).updatedAtUtc;
        Assert.True(await Put(account, "laptop", 6, seen, "six"));
        Assert.Equal("", await Get(account, "laptop", 6, seen));
        Assert.Equal("{six}", await Get(account, "home", 2, ""));
        Assert.False(await Put(account, "home", 3, "", "stale"));
    }

    [Fact]
    public async Task Whoever_begins_anew_wants_no_copy_and_replaces_any()
    {
        await using OneAccount account = await OneAccount.Start();
        await Put(account, "laptop", 6, "", "six");
        // With this mark the server holds its copy back, though it comes from another device, and
        // the next Put replaces it without having seen it.
        Assert.Equal("", await Get(account, "home", 3, SaveCopyMark.Any));
        Assert.True(await Put(account, "home", 3, SaveCopyMark.Any, "new"));
        Assert.Equal("{new}", await Get(account, "", 0, ""));
    }

    /// <summary>Each start of the game is a device of its own, and names those whose saves it goes on with.</summary>
    [Fact]
    public async Task The_next_start_goes_on_from_the_last_one_and_so_does_a_copied_folder()
    {
        await using OneAccount account = await OneAccount.Start();
        await Put(account, "home", 3, "", "home");
        Assert.Equal("", await Get(account, "next", 0, "", "older/9", "home/3"));
        Assert.True(await Put(account, "next", 1, "", "next", "older/9", "home/3"));
        // The folder was copied to another machine before that start.
        Assert.False(await Put(account, "copied", 7, "", "other", "home/3"));
        Assert.Equal("{next}", await Get(account, "copied", 7, "", "home/3"));
        // The kept copy is next/1. A save that goes on from next/2 already includes it, so nothing
        // is sent.
        Assert.Equal("", await Get(account, "last", 1, "", "home/3", "next/2"));
    }

    /// <summary>
    /// The rows are a mark without a device, a text that is no save, a string that was never
    /// packed, and 20 &lt;&lt; 20 = 20,971,520 opening braces. Each must be refused as an argument,
    /// not fail in some other way.
    /// </summary>
    [Theory]
    [InlineData("", "{}")]
    [InlineData("d", "no save")]
    [InlineData("d", null)]
    [InlineData("d", "bomb")]
    public async Task Only_whole_saves_of_a_known_device_are_kept(string device, string? text)
    {
        await using OneAccount account = await OneAccount.Start();
        string packed = text is null
            ? "%"
            : PackedText.Pack(Encoding.UTF8.GetBytes(text == "bomb" ? new string('{', 20 << 20) : text));
        string refusal = await OneAccount.Refusal(() =>
            account.Ask<SavePutCopyResponse>(
                "savePutCopy",
                new SavePutCopyRequest
                {
                    mark = new() { device = device, number = 1 },
                    packed = packed,
                }
            )
        );
        Assert.Contains("INVALID_ARGUMENT", refusal);
    }

    /// <summary>
    /// Wraps the text in braces before packing, so "two" is stored as {two}, which is the form that
    /// Get returns.
    /// </summary>
    static async Task<bool> Put(
        OneAccount account,
        string device,
        int number,
        string seen,
        string text,
        params string[] earlier
    ) =>
        (
            await account.Ask<SavePutCopyResponse>(
                "savePutCopy",
                new SavePutCopyRequest
                {
                    mark = new()
                    {
                        device = device,
                        number = number,
                        seen = seen,
                        earlier = [.. earlier],
                    },
                    packed = PackedText.Pack(Encoding.UTF8.GetBytes($"{{{text}}}")),
                }
            )
        ).ok;

    static async Task<string> Get(OneAccount account, string device, int number, string seen, params string[] earlier)
    {
        // The mark stays on the player after the call, so a later request from the same account
        // goes out with it until the next Get.
        account.Player.Save = new()
        {
            device = device,
            number = number,
            seen = seen,
            earlier = [.. earlier],
        };
        return (await account.Ask<SaveSnapshotResponse>("saveGetSnapshot")).json;
    }
}
