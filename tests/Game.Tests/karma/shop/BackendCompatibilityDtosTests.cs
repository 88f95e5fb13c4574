/*
 * Checks that values from the backend are found under the lower-case or the capital name of a
 * field, and what comes out when neither holds a usable one.
 */
using Xunit;
using static OutGame.Backend.BackendCompatibilityDtos;

public sealed class BackendCompatibilityDtosTests
{
    [Fact]
    public void Either_spelling_is_understood()
    {
        Assert.Equal(3, new PendingGrantEntryDto { quantity = 0, Quantity = 3 }.ResolveQuantity());
        // A negative quantity with nothing beside it counts as zero.
        Assert.Equal(0, new PendingGrantEntryDto { quantity = -1 }.ResolveQuantity());
        Assert.Null(new PermanentLevelEntryDto { type = "" }.ResolveType());
        Assert.Equal("Hp", new PermanentLevelEntryDto { Type = "Hp" }.ResolveType());
        Assert.Equal(2, new PermanentLevelEntryDto { Level = 2 }.ResolveLevel());
        // An empty list is an answer.
        Assert.Empty(
            new PersistentAuthorityStateDto { pendingGrants = [], PendingGrants = [new()] }.ResolvePendingGrants()
        );
        Assert.Single(new PersistentAuthorityStateDto { PendingGrants = [new()] }.ResolvePendingGrants());
    }
}
