using System.Reflection;
using Storvane.Player;
using Storvane.Player.Commands;

namespace Storvane.Samples.Story;

/// <summary>
/// Turns a chapter written as text into the chapter that the player plays, in one of its languages.
/// <code>
/// == stop                          a step; "== stop after tram" goes on from the stage of that step
/// > It rained.                     narration, then a wait for the reader
/// Mira: Last tram.                 a line with its speaker
/// | Последний трамвай.             the line above in the second language, the next one in the third
/// ~ Dear Tomo,/ come home.         words that appear on the written page, with its lines apart
/// * Get on -> tram                 a choice; "if letter" and "for ruby-key" may follow the target
/// -- bell                          names the next page of the step "stop", so that "stop/bell" leads there
/// +0.5                             half a second passes before what follows
/// PlayBGM rain fadeTime=2          any command by its name: bare words fill its texts in order
/// Clear                            removes everything from the stage
/// </code>
/// A step shows again what the step before it left on the stage.
/// </summary>
internal sealed class ScriptReader
{
    /// <summary>How many lines of writing the letter's page has room for.</summary>
    public const int LinesOnPage = 13;

    private static readonly Dictionary<string, Type> Commands = typeof(Command).Assembly.GetTypes()
        .Where(type => type.IsSubclassOf(typeof(Command)) && !type.IsAbstract && type.Namespace == typeof(Text).Namespace)
        .ToDictionary(type => type.Name);

    private readonly int _language;
    private readonly Dictionary<string, Stage> _stages = [];
    private readonly List<CommandState> _steps = [];
    private readonly List<Command> _commands = [];
    private Stage _stage = new();
    private string _step = "";
    private string? _page;
    private int _written;
    private float _now, _sectionEnd;

    private ScriptReader(int language) => _language = language;

    /// <param name="language">0 for the language of the lines, 1 and more for their translations in order.</param>
    public static Chapter Read(string id, string script, int language)
    {
        var reader = new ScriptReader(language);
        var lines = script.Split('\n').Select(line => line.Trim()).Where(line => line.Length > 0 && !line.StartsWith('#')).ToArray();
        for (var i = 0; i < lines.Length;)
        {
            var translations = lines.Skip(i + 1).TakeWhile(line => line.StartsWith('|'))
                .Select(line => Words.KeepTogether(line[1..].Trim())).ToArray();
            try
            {
                reader.Read(lines[i], language == 0 || translations.Length == 0 ? null : translations[language - 1]);
            }
            catch (Exception error)
            {
                throw new FormatException($"{id}: «{lines[i]}»: {error.Message}", error);
            }
            i += 1 + translations.Length;
        }
        reader.EndStep();
        return new Chapter { id = id, states = [.. reader._steps] };
    }

    private void Read(string line, string? translation)
    {
        if (line.StartsWith("== ", StringComparison.Ordinal))
            BeginStep(line[3..].Split(" after "));
        else if (line.StartsWith("-- ", StringComparison.Ordinal))
            _page = $"{_step}/{line[3..]}";
        else if (line.StartsWith('>'))
            Say("", translation ?? line[1..].Trim());
        else if (line.StartsWith('~'))
            Write(translation ?? line[1..].Trim());
        else if (line.StartsWith('*'))
            Offer(line[1..], translation);
        else if (line.StartsWith('+'))
            _now += Words.Number(line[1..]);
        else if (line == "Clear")
            _stage.Objects.ToList().ForEach(name => Add(new RemoveObject { objectID = name }));
        else if (Words.Speaker(line) is { } speaker)
        {
            MoveMouth(speaker.ToLowerInvariant());
            Say(translation is null ? speaker : Words.Speaker(translation)!, Words.AfterSpeaker(translation ?? line));
        }
        else
            Add(Make(Words.Split(line), translation is null ? [] : Words.Split(translation)));
    }

    private void BeginStep(string[] names)
    {
        if (_commands.LastOrDefault() is WaitInput { nextID: null } last)
            last.nextID = names[0];
        EndStep();
        _step = names[0];
        _stage = (names.Length > 1 ? _stages[names[1]] : _stage).Copy();
        (_now, _sectionEnd, _written) = (0, 0, 0);
        foreach (var command in _stage.Restore())
            Put(command);
    }

    private void EndStep()
    {
        if (_step.Length == 0)
            return;
        _stages[_step] = _stage;
        _steps.Add(new CommandState { id = _step, commands = [.. _commands] });
        _commands.Clear();
    }

    private void Say(string speaker, string text)
    {
        Add(new Text { speaker = speaker, text = text });
        Add(new WaitInput());
    }

    /// <summary>Writes on the page in the scene. The text box stays hidden, but gets the words for the backlog.</summary>
    private void Write(string words)
    {
        var lines = words.Split('/', StringSplitOptions.TrimEntries);
        if (_written + lines.Length > LinesOnPage)
            throw new FormatException("the page is full");
        Add(new Blend { time = 0.8f });
        Add(new SetObjectVars { objectID = "page", variables = lines.ToDictionary(_ => $"line {++_written}") });
        Add(new Text { text = $"<i>{words.Replace("/", "")}</i>", disableTyping = true });
        Add(new HideText());
        Add(new WaitInput());
        _written++;
    }

    /// <summary>Lets a speaker who is on the stage talk, unless the script has just given them another motion.</summary>
    private void MoveMouth(string speaker)
    {
        var moves = _commands.AsEnumerable().Reverse().TakeWhile(command => command is not WaitInput).OfType<AnimateObject>()
            .Any(motion => motion.objectID == speaker && motion.animation != "idle");
        if (!moves && _stage.Objects.Contains(speaker))
            Put(new AnimateObject { objectID = speaker, animation = "talk" });
    }

    private void Offer(string line, string? translation)
    {
        var parts = line.Split("->", 2);
        var rest = Words.Split(parts[1]);
        string? After(string word) => rest.IndexOf(word) is >= 0 and var at ? rest[at + 1] : null;
        Add(new Choice { text = translation ?? parts[0].Trim(), nextID = rest[0], condition = After("if"), purchaseID = After("for") });
    }

    private void Add(Command command)
    {
        _stage.Remember(command);
        Put(command);
    }

    private void Put(Command command)
    {
        command.id = _page ?? $"{_step}/{_commands.Count}";
        command.startTime = _now;
        _page = null;
        if (_commands.LastOrDefault() is WaitInput { nextID: null } waiting)
            waiting.nextID = command.id;
        _commands.Add(command);

        var length = command.GetType().GetField("time")?.GetValue(command) as float? ?? 0;
        _sectionEnd = Math.Max(_sectionEnd, _now + length);
        if (command is InputCommand and not Choice)
            _now = _sectionEnd; // The next section starts where the latest motion ends.
    }

    private static Command Make(List<string> words, List<string> translated)
    {
        if (!Commands.TryGetValue(words[0], out var type))
            throw new FormatException("no such command");
        var command = (Command)Activator.CreateInstance(type)!;
        var texts = new Queue<MemberInfo>(Members.TextsOf(type));
        foreach (var word in words.Skip(1))
        {
            var value = word.StartsWith('"') && translated.Count > 0 ? Take(translated) : word;
            if (Words.KeyAndValue(value) is var (key, set))
                Members.Set(command, key, set);
            else
                Members.Set(command, texts.Dequeue().Name, value.Trim('"'));
        }
        foreach (var word in translated)
            if (Words.KeyAndValue(word) is var (key, set))
                Members.Set(command, key, set);
        return command;
    }

    private static string Take(List<string> words)
    {
        var first = words[0];
        words.RemoveAt(0);
        return first;
    }
}
