using Engine;
using OutGame.Auth;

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
        second;
    public required Box firstPage,
        secondPage;
    public required Picture guest,
        key;

    Action? _onFirst,
        _onSecond;

    /// <summary>A heading, a word about it and what stands on its button, as the player reads them.</summary>
    public readonly record struct Answer(string Title, string Text, string Button, Action Then);

    /// <param name="isKeyFirst">The gold answer is to sign in.</param>
    /// <param name="onOtherLogin">
    /// Gets the login that the player takes in place of the usual one. Null where he can't choose.
    /// </param>
    public void Ask(
        string question,
        in Answer gold,
        in Answer other,
        bool isKeyFirst = false,
        Action<AuthProviderType>? onOtherLogin = null
    )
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
        LoginOffer.MakeAll(Object, onOtherLogin is null ? null : login => Take(() => onOtherLogin(login)));
        Object.IsOn = true;
    }

    public void Hide()
    {
        _onFirst = null;
        _onSecond = null;
        Object.IsOn = false;
    }

    protected override void Created()
    {
        first.Clicked += () => Take(_onFirst);
        second.Clicked += () => Take(_onSecond);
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
