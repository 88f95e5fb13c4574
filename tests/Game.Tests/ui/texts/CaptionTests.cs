/*
 * Plays captions in simulated time and checks the alpha of their group, 1 while a text is read and
 * 0 once it is gone. The constructor enters the game first and builds the object tree by hand;
 * Dispose leaves the game before it disposes the driver.
 */
using Engine;
using Xunit;

public sealed class CaptionTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly SceneObject _around;
    readonly TA_AppearWaitDisappear _caption;
    readonly Typewriter _region;

    public CaptionTests()
    {
        _driver.Game.Enter();
        _around = new SceneObject("Around") { IsOn = false };
        var group = new SceneObject("Caption", _around);
        group.Add(new Group { alpha = 0 });
        var line = new SceneObject("region", group);
        line.Add(new Box());
        line.Add(new Text());
        _region = line.Add(new Typewriter());
        _caption = group.Add(new TA_AppearWaitDisappear { regionTypewriter = _region });
    }

    float Alpha => _caption.Object.Get<Group>().alpha;

    public void Dispose()
    {
        _driver.Game.Leave();
        _driver.Dispose();
    }

    [Fact]
    public void A_newer_caption_replaces_the_one_that_is_read()
    {
        _caption.Play("Prison", 0.5f);
        _driver.Run(0.6f);
        _caption.Play("Harbor", 0.5f);
        _driver.Run(0.7f);
        Assert.Equal((1, "Harbor"), (Alpha, _region.Object.Get<Text>().Value));
        _driver.Run(1);
        Assert.Equal(0, Alpha);
    }

    [Fact]
    public void A_caption_that_never_ends_is_gone_in_time()
    {
        // Six letters at this speed need 6000 seconds, so the end must come from a time limit: the
        // caption is still opaque after 3.9 s and gone by 4.3 s.
        _region.lettersPerSecond = 0.001f;
        _caption.Play("Prison", 1);
        _driver.Run(3.9f);
        Assert.Equal(1, Alpha);
        _driver.Run(0.4f);
        Assert.Equal(0, Alpha);
    }
}
