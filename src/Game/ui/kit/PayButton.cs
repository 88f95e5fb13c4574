using Engine;
using OutGame.Backend;

/// <summary>
/// On a button that pays or claims something. It locks the button until the server has answered, and tells the player
/// why a wish was refused. However often the button is pressed, and whichever answers are lost, nobody pays twice.
/// </summary>
public sealed class PayButton : Component
{
    /// <summary>The button is locked for at least this long, so that a double tap doesn't buy twice.</summary>
    const float ShortestSeconds = 0.4f;

    /// <summary>What stands on the button. The wheel takes its place.</summary>
    public required Box label;

    readonly WaitingWheel _wheel = new();
    Func<Task>? _pay;
    Payment? _payment;
    Group _lock = null!; // Made when it is created.
    double _pressedAt = double.NegativeInfinity;
    bool _isWorking;

    /// <summary>True until the server has answered the last press.</summary>
    public bool IsWaiting => _isWorking || _payment is { IsUnderWay: true };

    /// <summary>Sets what a press does, in place of what it did before.</summary>
    /// <param name="wish">Makes the request at the moment of the press. Its `idempotencyKey` is filled in.</param>
    /// <param name="call">A line of a client, such as `BackendClients.Mail.ClaimMailAsync`.</param>
    /// <param name="granted">
    /// Takes over what has changed, with the help of the moment when the server was asked. Called even if the screen
    /// has closed, since it is paid.
    /// </param>
    /// <param name="price">
    /// Lets a player who has too few read of what, or leads him to where he can buy it. Null for what costs nothing.
    /// </param>
    /// <param name="refused">Gets the reason. Returns true when it has told the player itself.</param>
    public void WhenPressed<TRequest, TAnswer>(
        Func<TRequest> wish,
        Func<TRequest, CancellationToken, Task<TAnswer>> call,
        Action<TAnswer, ReadTicket> granted,
        Price? price = null,
        Func<string, bool>? refused = null
    )
        where TRequest : class
        where TAnswer : class
    {
        // The button may lie in a cell of a list that shows another offer now.
        _payment = null;
        _pay = () => Pay(wish(), call, granted, price, refused);
    }

    /// <summary>
    /// Sets what a press does, for a task that talks to the server and the player itself. The button is locked until it
    /// has ended.
    /// </summary>
    public void WhenPressed(Func<Task> pay)
    {
        _payment = null;
        _pay = async () =>
        {
            if (_isWorking)
                return;
            _isWorking = true;
            _pressedAt = Clock.RealTime;
            try
            {
                await pay();
            }
            finally
            {
                _isWorking = false;
            }
        };
    }

    /// <summary>Does what a press does, for callers that wait for its end.</summary>
    public Task Press() => _pay?.Invoke() ?? Task.CompletedTask;

    protected override void Created()
    {
        // The screen may lock its button for reasons of its own.
        _lock = Object.Add(new Group());
        Object.Need<Button>().Authored += () => Press().Watch("paying");
    }

    protected override void Update()
    {
        _lock.isLocked = IsWaiting || !Clock.IsRealOver(_pressedAt + ShortestSeconds);
        _wheel.Show(IsWaiting ? _pressedAt : double.PositiveInfinity, Object, label);
    }

    async Task Pay<TRequest, TAnswer>(
        TRequest request,
        Func<TRequest, CancellationToken, Task<TAnswer>> call,
        Action<TAnswer, ReadTicket> granted,
        Price? price,
        Func<string, bool>? refused
    )
        where TRequest : class
        where TAnswer : class
    {
        Payments all = Game.Own<Payments>();
        Payment payment = all.Open(request);
        _payment = payment;
        _pressedAt = Clock.RealTime;
        // Another button has begun the same payment a moment ago.
        if (payment.IsUnderWay)
            return;
        ServerAnswer<TAnswer> answer = await all.Pay(
            payment,
            () => call(request, CancellationToken.None),
            showLoading: false
        );
        // Either the balance has changed now, or it was smaller than the screen had shown.
        if (!answer.IsUnanswered)
            RewardSettlement.RecoverAuthority(RewardSettlement.Domain.Wallet);
        if (answer.Granted is { } news)
        {
            granted(news, answer.Asked);
            return;
        }
        if (answer.Refused is { } reason && refused?.Invoke(reason) == true)
            return;
        if (price is null || !Refusals.IsShortage(answer.Refused))
            Refusals.TellUnpaid(answer.Refused);
        // No shop opens over what the player does by now.
        else if (IsActive)
            price.OfferMissing();
    }
}
