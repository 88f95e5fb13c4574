/*
 * Compares a shell's key with a fixed text, so that any change shows.
 */
using Xunit;

public sealed class ShellCollectEventServiceTests
{
    [Fact]
    public void A_shell_keeps_its_key_in_all_versions_of_the_game() =>
        Assert.Equal("shellDrop:1a47e90b", ShellCollectEventService.BuildMonsterDropIdempotencyKey("abc", 7));
}
