/*
 * Registers a new AIService instance as IAIService each time RegisterBoard is called.
 */
using Varnolo.Core.Services;

namespace Varnolo.Match.Ai;

internal static class AiServices
{
    public static void RegisterBoard(IServiceRegistry services) => services.RegisterService<IAIService>(new AIService());
}
