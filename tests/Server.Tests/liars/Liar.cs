/*
 * Finds the server's functions by reflection and calls them with made-up or repeated requests, to
 * see whether any gives more than it should. It inherits honest play, so that it has real runs and
 * balances to lie about. Each Lie either repeats an earlier request word for word or has Invent
 * fill a new one by its type, with values from fixed lists. Lie judges only the status of the
 * answer; whether a lie paid off is seen by the tests, which compare balances. All choices draw on
 * one Random, so an added draw shifts the ones after it.
 */
using System.Collections;
using System.Reflection;
using Server;

/// <summary>Plays as well as the honest bot, and after each run also sends whatever the server might believe.</summary>
/// <param name="about">Functions; none for all that there are.</param>
sealed class Liar(HttpClient http, int number, Content content, Random chance, IReadOnlyList<string> about)
    : HonestBot(http, number, content)
{
    /// <summary>
    /// The request type is that of the second parameter of the method, or null when there is none.
    /// A new function with the attribute on a static method is picked up without a change here.
    /// </summary>
    static readonly IReadOnlyList<(string Function, Type? Request)> _functions =
    [
        .. from type in typeof(GameServer).Assembly.GetTypes()
        from method in type.GetMethods(
            BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly
        )
        let function = method.GetCustomAttribute<FunctionAttribute>()
        where function is not null
        select (function.Name, method.GetParameters().ElementAtOrDefault(1)?.ParameterType),
    ];

    // Numbers and names that a server might fall for, and some that nobody would send. What stands there more than once
    // is sent more often.
    static readonly IReadOnlyList<int> _numbers =
    [
        0,
        1,
        1,
        1,
        2,
        3,
        5,
        10,
        10,
        20,
        30,
        49,
        50,
        100,
        200,
        300,
        3000,
        25_000,
        -1,
        -1,
        -10,
        -30,
        -200,
        int.MaxValue,
        int.MinValue,
        int.MinValue + 1,
    ];

    /// <summary>
    /// Belongs to the instance because part of it comes from the content: mails, seasons, offers,
    /// and the reasons that the rules accept.
    /// </summary>
    readonly List<string> _names =
    [
        "",
        "StarGem",
        "StarSeed",
        "CrystalStone",
        "Grindstone",
        "PhantasmStone",
        "goldenKey",
        "dimensionKey",
        "rootKey",
        "preservedFood",
        "chocolate",
        "universalFragment",
        "eventCoin",
        "equipmentFragmentRare",
        "satiety",
        "stone_shard",
        "acceleration_ticket",
        "unknown_equipment_rare",
        "main_001",
        "main_002",
        "Attack",
        "Hp",
        "StarSeed",
        "Gold",
        "auto",
        "batch",
        "discard",
        "timed_chocolate",
        .. content.All<MailOffer>().Select(mail => mail.Name),
        .. content.All<AttendanceSeason>().Select(season => season.Name),
        .. content.All<ExchangePage>().SelectMany(page => page.offers).Select(offer => offer.id),
        .. content.Get<Economy>(Economy.ResourceName).gains.SelectMany(rule => rule.reasons.Concat(rule.paidFor)),
    ];

    /// <summary>
    /// An empty choice means all functions. A chosen name that matches none is dropped silently,
    /// and if nothing is left, Invent fails on the empty list.
    /// </summary>
    readonly List<(string Function, Type? Request)> _asked =
    [
        .. _functions.Where(function => about.Count == 0 || about.Contains(function.Function)),
    ];
    /// <summary>
    /// Requests as they were sent, key included, so a repeat looks like the same request coming
    /// twice.
    /// </summary>
    readonly List<(string Function, string Text)> _sent = [];

    /// <summary>
    /// Counts repeats too. The tests use it to prove that enough was tried, and to make keys
    /// differ.
    /// </summary>
    public int Lies { get; private set; }

    /// <summary>
    /// One call sends one request. After the first, about one in four is a repeat.
    /// </summary>
    public async Task Lie()
    {
        Lies++;
        (string function, string text) =
            _sent.Count > 0 && chance.Next(4) == 0 ? _sent[chance.Next(_sent.Count)] : Invent();
        _sent.Add((function, text));
        // Holds 200 at most. The one to go is picked by chance, so that some old requests stay for
        // a late repeat.
        if (_sent.Count > 200)
            _sent.RemoveAt(chance.Next(_sent.Count));
        (int status, string answer) = await Player.Send(function, text);
        // Success and plain refusals are fine. Anything else, such as a 500, ends the test and
        // shows the request that caused it.
        if (status is not (200 or 400 or 403 or 404))
            throw new InvalidOperationException($"{function} {text} gave {status} {answer}");
    }

    (string, string) Invent()
    {
        (string function, Type? request) = _asked[chance.Next(_asked.Count)];
        // A function without a request type gets an empty body.
        return (function, request is null ? "" : TestPlayer.Json.Write(Invent(request)));
    }

    /// <summary>
    /// Calls itself for list elements and fields, so nested requests are filled as well.
    /// </summary>
    object? Invent(Type type)
    {
        if (type == typeof(string))
            return Name();
        if (type == typeof(bool))
            return chance.Next(2) == 0;
        if (type == typeof(int))
            return _numbers[chance.Next(_numbers.Count)];
        if (type == typeof(long))
            return (long)_numbers[chance.Next(_numbers.Count)];
        // Tenths give broken numbers: 49 becomes 4.9.
        if (type == typeof(float))
            return _numbers[chance.Next(_numbers.Count)] / 10f;
        // Takes 0, 1 or 2, whether or not the enum defines it.
        if (type.IsEnum)
            return Enum.ToObject(type, chance.Next(3));
        // The type needs a parameterless constructor. Lists get up to three elements, dictionaries
        // stay empty, and about one field in five keeps its default, so that missing values are
        // tried too.
        object record = Activator.CreateInstance(type);
        if (record is IList list)
            for (int i = chance.Next(4); i > 0; i--)
                list.Add(Invent(type.GetGenericArguments()[0]));
        else if (record is not IDictionary)
            foreach (FieldInfo field in type.GetFields(BindingFlags.Instance | BindingFlags.Public))
                if (chance.Next(5) > 0)
                    field.SetValue(record, Invent(field.FieldType));
        return record;
    }

    /// <summary>
    /// A quarter of the names are the liar's own run ids and a quarter are random numbers. Before
    /// the first run, that first quarter falls through to the list.
    /// </summary>
    string Name() =>
        chance.Next(4) switch
        {
            0 when Runs.Count > 0 => Runs[chance.Next(Runs.Count)],
            1 => $"{chance.Next()}",
            _ => _names[chance.Next(_names.Count)],
        };
}
