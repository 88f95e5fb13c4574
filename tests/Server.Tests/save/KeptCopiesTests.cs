using System.Text;
using Xunit;

public sealed class KeptCopiesTests
{
    [Fact]
    public async Task Each_device_gets_what_it_lacks()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal((true, ""), (await Put(account, "home", 2, "", "two"), await Get(account, "home", 2, "")));
        // A late one changes nothing, and a save that was put back from before lacks the newest.
        Assert.Equal(
            (true, "{two}", "{two}"),
            (
                await Put(account, "home", 1, "", "one"),
                await Get(account, "home", 1, ""),
                await Get(account, "laptop", 5, "")
            )
        );
        Assert.False(await Put(account, "laptop", 6, "", "old"));
        string seen = (await account.Ask<SaveSnapshotResponse>("saveGetSnapshot")).updatedAtUtc;
        Assert.Equal(
            (true, "", "{six}"),
            (
                await Put(account, "laptop", 6, seen, "six"),
                await Get(account, "laptop", 6, seen),
                await Get(account, "home", 2, "")
            )
        );
        Assert.False(await Put(account, "home", 3, "", "stale"));
        // Whoever begins anew wants nothing of it.
        Assert.Equal(
            ("", true, "{new}"),
            (
                await Get(account, "home", 3, SaveCopyMark.Any),
                await Put(account, "home", 3, SaveCopyMark.Any, "new"),
                await Get(account, "", 0, "")
            )
        );
        // The next start goes on from there, and so does one on a machine to which the folder was copied.
        Assert.Equal(
            ("", true, false),
            (
                await Get(account, "next", 0, "", "older/9", "home/3"),
                await Put(account, "next", 1, "", "next", "older/9", "home/3"),
                await Put(account, "copied", 7, "", "other", "home/3")
            )
        );
        Assert.Equal(
            ("{next}", ""),
            (await Get(account, "copied", 7, "", "home/3"), await Get(account, "last", 1, "", "home/3", "next/2"))
        );
    }

    [Theory]
    [InlineData("", "{}")]
    [InlineData("d", "no save")]
    [InlineData("d", null)]
    [InlineData("d", "bomb")]
    public async Task Nothing_else_is_kept(string device, string? text)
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
