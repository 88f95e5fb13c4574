using Xunit;

public sealed class FoundThingsTests
{
    /// <summary>By its name the server knows a gift that is asked for a second time.</summary>
    [Fact]
    public void A_gift_keeps_its_name_or_gets_one_that_the_server_takes()
    {
        Assert.Equal("pickup:1.a_b-c", FoundThings.KeyOf(" pickup:1.a_b-c "));
        string made = FoundThings.KeyOf("pickup:run|3#0");
        Assert.Equal(made, FoundThings.KeyOf("pickup:run|3#0"));
        Assert.Matches("^igl:[0-9a-f]{32}$", made);
        Assert.Matches("^igl:[0-9a-f]{32}$", FoundThings.KeyOf(new string('x', 129)));
        Assert.NotEqual(FoundThings.KeyOf(null), FoundThings.KeyOf(null));
    }
}
