/// <summary>
/// A service whose news may change a dot. It may come later than the panel, so it is looked for until it is there.
/// </summary>
abstract class PinSource
{
    public abstract void Bind();
    public abstract void Unbind();

    public static PinSource Of<T>(Func<T?> find, Action<T> listen, Action<T> leave)
        where T : class => new Service<T>(find, listen, leave);

    sealed class Service<T>(Func<T?> find, Action<T> listen, Action<T> leave) : PinSource
        where T : class
    {
        T? _bound;

        public override void Bind()
        {
            if (find() is not { } found || found == _bound)
                return;
            Unbind();
            listen(found);
            _bound = found;
        }

        public override void Unbind()
        {
            if (_bound is { } old)
                leave(old);
            _bound = null;
        }
    }
}
