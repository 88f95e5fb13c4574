using System.Reflection;
using OutGame.Backend;
using Server;
using Xunit;

/// <summary>The server may have done what it was asked for, and nobody has heard of it.</summary>
public sealed class LostAnswerTests : IDisposable
{
    readonly SummonGame _game = new();
    int _drawn;

    /// <summary>All functions of the server. They say which fields of a request are its key.</summary>
    static Dictionary<string, FunctionAttribute> Functions { get; } =
        typeof(FunctionAttribute)
            .Assembly.GetTypes()
            .SelectMany(static type =>
                type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
            )
            .Select(static method => method.GetCustomAttribute<FunctionAttribute>())
            .OfType<FunctionAttribute>()
            .ToDictionary(static function => function.Name);

    GameDriver Driver => _game.Driver;

    /// <summary>Whether the game shows what the server counts.</summary>
    bool IsTrue => _game.Purse.StarGem == Driver.Balance("StarGem") && _game.Pieces == _drawn;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// He would see gems that he has spent, and nothing of what they have bought. All functions that change something
    /// are tried, so that a new one can't forget it.
    /// </summary>
    [Fact]
    public void Whatever_was_asked_without_an_answer_all_that_he_owns_is_read()
    {
        List<string> tried = [];
        foreach (
            MethodInfo ask in typeof(BackendClient)
                .Assembly.GetTypes()
                .Where(static type => type.IsSubclassOf(typeof(BackendClient)))
                .SelectMany(static client =>
                    client.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly)
                )
                .Where(static method => method.ReturnType.IsAssignableTo(typeof(Task)))
        )
        {
            object?[] asked = [.. ask.GetParameters().Select(static parameter => Any(parameter.ParameterType))];
            Driver.Server.IsCut = true;
            var lost = (Task)ask.Invoke(Activator.CreateInstance(ask.DeclaringType!, [null]), asked)!;
            Driver.StepUntil(() => lost.IsCompleted, maxSeconds: 5);
            Driver.Server.IsCut = false;
            string function = Driver.Server.Calls[^1].Function;
            bool isChange =
                Functions.GetValueOrDefault(function) is { Key.Count: > 0 }
                || asked.Any(static one => one?.GetType().GetField("idempotencyKey") is not null);
            if (!isChange)
                continue;
            tried.Add(function);
            ChangeElsewhere();
            Driver.Run(16);
            Assert.True(IsTrue, function);
        }
        Assert.Contains("walletBuyShopItemSecure", tried);
    }

    /// <summary>The longer the line is dead, the less often the server is asked.</summary>
    [Fact]
    public void After_a_long_time_without_a_line_it_is_read_as_soon_as_that_is_back()
    {
        Driver.Server.IsCut = true;
        Assert.Equal("nothing", _game.Draw(1));
        Driver.Run(900);
        Driver.Server.IsCut = false;
        ChangeElsewhere();
        Driver.Run(16);
        Assert.True(IsTrue);
    }

    /// <param name="thing">What he has got on another device.</param>
    [Theory]
    [InlineData(null)]
    [InlineData(ItemIDType.StoneShard)]
    public void The_bag_has_news_only_if_something_came(ItemIDType? thing)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        Driver.Server.IsCut = true;
        Assert.Equal("nothing", _game.Draw(1));
        Driver.Server.IsCut = false;
        if (thing is not null)
            Driver.Ask(ct =>
                BackendClients.Wallet.BuyShopItemSecureAsync(
                    new()
                    {
                        itemType = $"{thing}",
                        quantity = 1,
                        idempotencyKey = "a",
                    },
                    ct
                )
            );
        save.ClearPendingCollectionInventoryPin();
        Driver.Run(40);
        Assert.Equal(thing is not null, save.HasPendingCollectionInventoryPin());
    }

    void ChangeElsewhere()
    {
        Driver.SpendElsewhere(1);
        Driver.Ask(static ct =>
            BackendClients.Gacha.RollAsync(
                new()
                {
                    count = 1,
                    category = "All",
                    idempotencyKey = $"{Guid.NewGuid():N}",
                },
                ct
            )
        );
        _drawn++;
    }

    /// <summary>A request that has something in each of its texts, also in its key.</summary>
    static object? Any(Type type)
    {
        if (type == typeof(string))
            return "x";
        object? made = Activator.CreateInstance(type);
        if (type.IsClass)
            foreach (FieldInfo field in type.GetFields().Where(static field => field.FieldType == typeof(string)))
                field.SetValue(made, "x");
        return made;
    }
}
