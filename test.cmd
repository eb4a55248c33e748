@echo off
rem Builds everything, judges its style and content, and runs every test and journey.
cd /d "%~dp0"
where dotnet >nul 2>nul || (echo Sunmere needs the .NET 10 SDK: install it from https://dotnet.microsoft.com/download and start this again. & exit /b 1)
call content\fonts\restore.cmd
dotnet build Sunmere.slnx -c Release -v q --nologo || exit /b 1
dotnet format Sunmere.slnx --verify-no-changes --no-restore || exit /b 1
dotnet test --solution Sunmere.slnx -c Release --no-build %* || exit /b 1
set sunmere=dotnet src\sunmere\bin\Release\net10.0\sunmere.dll
%sunmere% check || exit /b 1
%sunmere% journey opening picture window --offscreen || exit /b 1
%sunmere% journey tests\journeys
