using Engine;

namespace OutGame.IAP;

/// <summary>Stands where a real store asks for money. Each answer says what it does.</summary>
public sealed class TrialStorePopup : PopupUI
{
    public required Text product,
        laterAbout;
    public required Button pay,
        cancel,
        later,
        loseAnswer;

    TaskCompletionSource<TrialAnswer>? _answer;

    public override Button? WayBackForKeys => cancel;

    /// <summary>
    /// Asks the player how the trial payment shall end. He pays nothing for an unknown product, without popups, or if
    /// the scene ends.
    /// </summary>
    public static async Task<TrialAnswer> Ask(StoreProduct? sold)
    {
        if (sold is null || !PopupCanvasManager.HasInstance)
            return TrialAnswer.Cancel;
        TrialStorePopup popup = Popups.Get<TrialStorePopup>();
        popup.GoBack();
        return await popup.Open(sold);
    }

    public override void GoBack() => Choose(TrialAnswer.Cancel);

    protected override void Created()
    {
        base.Created();
        pay.Authored += () => Choose(TrialAnswer.Pay);
        cancel.Authored += () => Choose(TrialAnswer.Cancel);
        later.Authored += () => Choose(TrialAnswer.Later);
        loseAnswer.Authored += () => Choose(TrialAnswer.LoseAnswer);
    }

    protected override void Dismissed() => Answer(TrialAnswer.Cancel);

    Task<TrialAnswer> Open(StoreProduct sold)
    {
        _answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
        Task<TrialAnswer> answer = _answer.Task;
        OpenWith(() =>
        {
            product.Show(sold.Title.Length > 0 ? sold.Title : "store.product." + sold.StoreId);
            laterAbout.Show("store.later_about", UserCurrencyManager.Rules.store.laterSeconds);
            // The purchase is under way, and its wheel lies over all other popups.
            Object.SetParent(PopupCanvasManager.Instance.Object);
            Object.Place = int.MaxValue;
        });
        return answer;
    }

    void Choose(TrialAnswer said)
    {
        Answer(said);
        Close();
    }

    void Answer(TrialAnswer said)
    {
        TaskCompletionSource<TrialAnswer>? asked = _answer;
        _answer = null;
        asked?.TrySetResult(said);
    }
}

public enum TrialAnswer
{
    Cancel,
    Pay,
    Later,
    LoseAnswer,
}
