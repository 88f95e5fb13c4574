using Engine;

namespace OutGame.Auth;

public enum GuestPurchaseChoice
{
    LinkNow = 0,
    ContinueAsGuest = 1,
    Cancel = 2,
}

/// <summary>What a guest buys is lost with his device, so he is asked first.</summary>
public sealed class GuestPurchaseWarningController : PopupUI
{
    public required Button linkNowButton,
        continueButton;

    TaskCompletionSource<GuestPurchaseChoice>? _decision;

    /// <summary>Calls at the same time share one answer. Closing the page means that the player buys nothing.</summary>
    public static Task<GuestPurchaseChoice> ShowAsync() => Popups.Get<GuestPurchaseWarningController>().Ask();

    protected override void Created()
    {
        base.Created();
        linkNowButton.Clicked += () => Answer(GuestPurchaseChoice.LinkNow);
        continueButton.Clicked += () => Answer(GuestPurchaseChoice.ContinueAsGuest);
    }

    protected override void Dismissed() => Decide(GuestPurchaseChoice.Cancel);

    Task<GuestPurchaseChoice> Ask()
    {
        if (_decision is not null)
            return _decision.Task;
        var decision = new TaskCompletionSource<GuestPurchaseChoice>(
            TaskCreationOptions.RunContinuationsAsynchronously
        );
        OpenWith(() => _decision = decision);
        return decision.Task;
    }

    void Answer(GuestPurchaseChoice choice)
    {
        Decide(choice);
        Close();
    }

    void Decide(GuestPurchaseChoice choice)
    {
        TaskCompletionSource<GuestPurchaseChoice>? decision = _decision;
        _decision = null;
        decision?.TrySetResult(choice);
    }
}
