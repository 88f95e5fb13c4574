using Engine;

namespace OutGame.Boot;

/// <summary>The castle asks something that has two answers. The first one is the gold button.</summary>
public sealed class GuestQuestion : Component
{
    public required Text headline,
        firstTitle,
        firstText,
        secondTitle,
        secondText;
    public required Image firstPicture,
        secondPicture;
    public required Button first,
        second,
        otherLogin;
    public required Box firstPage,
        secondPage;
    public required Picture guest,
        key;

    Action? _onFirst,
        _onSecond,
        _onOtherLogin;

    /// <summary>A heading, a word about it and what stands on its button, as the player reads them.</summary>
    public readonly record struct Answer(string Title, string Text, string Button, Action Then);

    /// <param name="isKeyFirst">The gold answer is to sign in.</param>
    public void Ask(string question, in Answer gold, in Answer other, bool isKeyFirst = false)
    {
        headline.Value = question;
        (firstPicture.picture, secondPicture.picture) = isKeyFirst ? (key, guest) : (guest, key);
        // The key always lies on the right page, so that nobody begins a new game by habit.
        bool isFirstOnRight = firstPage.fill.Left > secondPage.fill.Left;
        if (isKeyFirst != isFirstOnRight)
            (firstPage.fill, secondPage.fill) = (secondPage.fill, firstPage.fill);
        Write(gold, firstTitle, firstText, first);
        Write(other, secondTitle, secondText, second);
        _onFirst = gold.Then;
        _onSecond = other.Then;
        _onOtherLogin = null;
        otherLogin.Object.IsOn = false;
        Object.IsOn = true;
    }

    /// <summary>
    /// Adds another login below the question that was just asked, if that turns out to be offered before somebody has
    /// answered.
    /// </summary>
    public async Task AddLogin(Task<bool> isOffered, Action then)
    {
        _onOtherLogin = then;
        if (await isOffered && IsAlive && _onOtherLogin == then)
            otherLogin.Object.IsOn = true;
    }

    public void Hide()
    {
        _onFirst = null;
        _onSecond = null;
        _onOtherLogin = null;
        Object.IsOn = false;
    }

    protected override void Created()
    {
        first.Clicked += () => Take(_onFirst);
        second.Clicked += () => Take(_onSecond);
        otherLogin.Clicked += () => Take(_onOtherLogin);
    }

    /// <summary>The question is hidden first, since the answer may ask the next one.</summary>
    /// <param name="then">Null when the button was pressed before anything was asked.</param>
    void Take(Action? then)
    {
        Hide();
        then?.Invoke();
    }

    static void Write(in Answer answer, Text title, Text text, Button button)
    {
        title.Value = answer.Title;
        text.Value = answer.Text;
        button.Object.NeedInChildren<Text>().Value = answer.Button;
    }
}
