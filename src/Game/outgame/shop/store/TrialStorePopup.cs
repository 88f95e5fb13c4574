using Engine;

namespace OutGame.IAP;

/// <summary>Stands where a real store asks for money. Each answer says what it does.</summary>
public sealed class TrialStorePopup : PopupUI
{
    public required Text product, laterAbout;
    public required Button pay, cancel, later, loseAnswer;

    TaskCompletionSource<TrialAnswer>? _answer;
    bool _isHeard;

    /// <summary>A scene without popups buys nothing, and neither does one that goes.</summary>
    public static Task<TrialAnswer> Ask(StoreProduct? sold)
    {
        if (sold is null || PopupCanvasManager.InstanceOrNone is not { } canvas) return Task.FromResult(TrialAnswer.Cancel);
        TrialStorePopup popup = Popups.Get<TrialStorePopup>();
        popup.Answer(TrialAnswer.Cancel);
        popup._answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
        Task<TrialAnswer> answer = popup._answer.Task;
        popup.InitializeIfNeeded();
        popup.product.Show(sold.Title.Length > 0 ? sold.Title : "store.product." + sold.StoreId);
        popup.laterAbout.Show("store.later_about", UserCurrencyManager.Rules.store.laterSeconds);
        // The purchase is under way, and its wheel lies over all other popups.
        popup.Object.SetParent(canvas.Object);
        popup.Object.Place = int.MaxValue;
        popup.Open();
        return answer;
    }

    public override void InitializeIfNeeded()
    {
        base.InitializeIfNeeded();
        if (_isHeard) return;
        _isHeard = true;
        pay.Authored += () => Choose(TrialAnswer.Pay);
        cancel.Authored += () => Choose(TrialAnswer.Cancel);
        later.Authored += () => Choose(TrialAnswer.Later);
        loseAnswer.Authored += () => Choose(TrialAnswer.LoseAnswer);
    }

    protected override void Disabled()
    {
        base.Disabled();
        Answer(TrialAnswer.Cancel);
    }

    void Choose(TrialAnswer said)
    {
        Answer(said);
        Close();
    }

    void Answer(TrialAnswer said) => Interlocked.Exchange(ref _answer, null)?.TrySetResult(said);
}

public enum TrialAnswer { Cancel, Pay, Later, LoseAnswer }
