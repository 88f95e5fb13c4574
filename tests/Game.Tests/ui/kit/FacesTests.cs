using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class FacesTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");
    readonly PlaygroundList _list;

    public FacesTests()
    {
        _driver.SignIn();
        _list = Popups.Open<PlaygroundList>();
        _driver.Run(0.5f);
    }

    /// <summary>What is seen: the wheel, a sentence, or how many offers there are.</summary>
    string Seen => _list.faces switch
    {
        { waiting.Object.IsActive: true } => "wheel",
        { broken.Object.IsActive: true } faces => faces.why.Value,
        { empty.Object.IsActive: true } => "empty",
        _ => $"{_list.offers.Count}",
    };

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_screen_tells_what_becomes_of_its_question()
    {
        Assert.Equal("4", Seen);
        Choose(Face.Waiting);
        Assert.Equal("0", Seen);
        _driver.Run(1);
        Assert.Equal("wheel", Seen);
        _driver.Run(3);
        Assert.Equal("4", Seen);
        Choose(Face.Empty);
        Assert.Equal("empty", Seen);
        Choose(Face.Failed);
        Assert.Equal("This could not be loaded.", Seen);
        Choose(Face.Offline);
        Assert.Equal("An internet connection is needed to play the game.", Seen);
        _driver.Server.IsCut = false;
        _driver.Click(_list.faces.retry);
        _driver.Run(1);
        Assert.Equal("4", Seen);
    }

    void Choose(Face face)
    {
        _driver.Click(_list.tabs.All[(int)face]);
        _driver.Run(0.1f);
    }
}
