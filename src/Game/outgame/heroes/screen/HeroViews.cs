using System.Numerics;
using Engine;

public enum HeroView
{
    /// <summary>The list of all heroes.</summary>
    Heroes,

    /// <summary>All about the hero in the light.</summary>
    About,

    /// <summary>The heroes who could help him as friends.</summary>
    Friends,
}

/// <summary>
/// Switches between the three views of the heroes. They share one stage, and only what lies below it changes.
/// </summary>
public sealed class HeroViews : Component
{
    const float ChangeSeconds = 0.25f,
        Rise = 28;

    public required Box about,
        friendsTop,
        friendsBottom;

    /// <summary>The friends who stand beside the hero. Seen in the views About and Friends.</summary>
    public required Box beside;
    public required Button infoButton,
        backButton,
        closeButton;

    /// <summary>Only seen in the view Heroes.</summary>
    public required Box looks,
        play,
        ownedSlotCountText;

    public HeroView View { get; private set; }

    /// <summary>Raised when the player leaves the friends without having chosen one.</summary>
    public event Action? Left;

    public void Show(HeroView view, bool animate = true)
    {
        bool isNews = view != View;
        View = view;
        about.Object.IsOn = view == HeroView.About;
        friendsTop.Object.IsOn = friendsBottom.Object.IsOn = view == HeroView.Friends;
        beside.Object.IsOn = backButton.Object.IsOn = view != HeroView.Heroes;
        looks.Object.IsOn =
            play.Object.IsOn =
            ownedSlotCountText.Object.IsOn =
            closeButton.Object.IsOn =
                view == HeroView.Heroes;
        if (!animate || !isNews)
            return;
        if (view == HeroView.About)
            PageMotion.Reveal(about, new Vector2(0, -Rise), 1, ChangeSeconds);
        if (view != HeroView.Friends)
            return;
        PageMotion.Reveal(friendsTop, new Vector2(0, -Rise), 1, ChangeSeconds);
        PageMotion.Reveal(friendsBottom, new Vector2(0, -Rise), 1, ChangeSeconds);
    }

    /// <summary>Goes back to the view before. False when there is none.</summary>
    public bool GoBack()
    {
        if (View == HeroView.Heroes)
            return false;
        if (View == HeroView.Friends)
            Left?.Invoke();
        else
            Show(HeroView.Heroes);
        return true;
    }

    protected override void Created()
    {
        infoButton.Clicked += () => Show(HeroView.About);
        backButton.Clicked += () => GoBack();
    }
}
