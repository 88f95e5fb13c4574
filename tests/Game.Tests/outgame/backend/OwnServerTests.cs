using Xunit;

public sealed class OwnServerTests
{
    [Fact]
    public void The_server_inside_the_game_loads_nothing_of_what_several_hosts_need()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        string?[] loaded = [.. AppDomain.CurrentDomain.GetAssemblies().Select(static assembly => assembly.GetName().Name)];
        Assert.Contains("Microsoft.Data.Sqlite", loaded);
        Assert.DoesNotContain("Npgsql", loaded);
    }
}
