/*
 * Checks that fields which may arrive in lower or upper case are read from whichever spelling
 * holds a value.
 */
using Xunit;
using static OutGame.Backend.BackendCompatibilityDtos;

public sealed class BackendCompatibilityDtosTests
{
    [Fact]
    public void Either_spelling_is_understood()
    {
        // A quantity of 0 gives way to the other spelling's 3, and -1 without another one becomes
        // 0.
        Assert.Equal(
            (3, 0),
            (
                new PendingGrantEntryDto { quantity = 0, Quantity = 3 }.ResolveQuantity(),
                new PendingGrantEntryDto { quantity = -1 }.ResolveQuantity()
            )
        );
        // An empty type counts as missing, so it ends as null and not as "".
        Assert.Equal(
            (null, "Hp", 2),
            (
                new PermanentLevelEntryDto { type = "" }.ResolveType(),
                new PermanentLevelEntryDto { Type = "Hp" }.ResolveType(),
                new PermanentLevelEntryDto { Level = 2 }.ResolveLevel()
            )
        );
        // An empty list is an answer.
        Assert.Empty(
            new PersistentAuthorityStateDto { pendingGrants = [], PendingGrants = [new()] }.ResolvePendingGrants()
        );
        // Only a list that is missing altogether gives way to the other spelling.
        Assert.Single(new PersistentAuthorityStateDto { PendingGrants = [new()] }.ResolvePendingGrants());
    }
}
